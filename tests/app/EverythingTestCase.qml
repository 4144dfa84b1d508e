import QtQuick
import QtQuick.Templates as T
import Talvoro.App
import Talvoro.Catalogue
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

/// Tests that open whatever can be opened, once in each language: a new section, list or form comes in by itself. What is wrong
/// with one mostly shows as a warning, and that fails.
UiTestCase {
    id: root

    readonly property Item sessionPage: page

    SessionPage { id: page; readonly property Item overlay: T.Overlay.overlay; anchors.fill: parent; focus: true }

    function inEachLanguage(names: var): var {
        const cases = []
        for (const locale of ["ar_LY", "en_US", "fr", "af", "zu"])
            names.forEach(name => cases.push({ tag: name + " " + locale, name: name, locale: locale }))
        return cases
    }
    /// The shown items of a kind, the popups' aside.
    function itemsIn(item: Item, isWanted: var): var {
        const found = isWanted(item) ? [item] : []
        for (let i = 0; i < item.children.length; ++i) {
            if (item.children[i].visible)
                found.push(...root.itemsIn(item.children[i], isWanted))
        }
        return found
    }
    function popups(): var { return Array.from(page.overlay.children).filter(item => item.visible) }
    function waitForPopups(count: int) {
        tryVerify(() => {
            root.closeMessages() // about what was scanned
            return root.popups().length <= count
        })
    }
    function takesCodes(item: var): bool { return item !== null && (item.takesCodes === true || root.takesCodes(item.parent)) }
    /// Whatever has the focus, a scan answers, fills, chooses and opens nothing. Only the form of an item takes it for a code.
    function scan(place: Item) {
        const before = root.popups().length
        const stops = root.itemsIn(place, item => item.activeFocusOnTab && item.enabled && !(item instanceof ViewRow) && !root.takesCodes(item))
        const looksForItems = root.itemsIn(place, item => item instanceof ItemsBrowser).length > 0
        for (const stop of stops) {
            if (!stop.visible) // the search has made its row anew
                continue
            stop.forceActiveFocus(Qt.TabFocusReason)
            const saysNow = () => [stop instanceof TextInput || stop instanceof TextEdit ? stop.text : stop.displayText, stop.checked].join()
            const shown = saysNow()
            Keyboard.rest(500)
            Keyboard.scan("4-0 +1")
            tryVerify(() => { // what was scanned is not used here, or no item's code
                const last = Messages.index(Messages.rowCount() - 1, 0)
                return last.valid && Messages.data(last, Qt.UserRole + 3).includes("4-0 +1")
            })
            if (!looksForItems || stop.label !== qsTrId("search"))
                compare(saysNow(), shown, String(stop))
            root.waitForPopups(before)
        }
        verify(!root.itemsIn(place, item => item instanceof SavePage).some(page => page.unsaved))
    }
    function waitUntilReady(place: Item) { tryVerify(() => root.itemsIn(place, item => item instanceof Spinner).length === 0) }

    /// Opens something, and in it whatever opens there.
    function tryOut(open: var) {
        const before = root.popups().length
        open()
        tryVerify(() => root.popups().length > before)
        const popup = root.popups().pop()
        root.waitUntilReady(popup)
        if (before === 0) {
            tryVerify(() => page.Window.activeFocusItem?.activeFocusOnTab === true)
            const takesCodes = root.itemsIn(popup, item => item instanceof FormTags && item.takesCodes === true).length > 0
            if (Translator.locale === "en_US" && !takesCodes)
                root.scan(popup)
            root.tryOpeners(popup)
        }
        keyClick(Qt.Key_Escape)
        root.waitForPopups(before)
    }
    function tryOpeners(place: Item) {
        for (const tabs of root.itemsIn(place, item => item instanceof Tabs)) {
            for (let i = tabs.pages.length; i-- > 1;) {
                tabs.choose(i)
                root.tryFields(place)
            }
            tabs.choose(0)
        }
        root.tryFields(place)
    }
    function tryFields(place: Item) {
        for (const field of root.itemsIn(place, item => item.enabled && (item instanceof PickerField || item instanceof ComboField))) {
            field.forceActiveFocus(Qt.TabFocusReason)
            root.tryOut(() => field instanceof ComboField ? field.popup.open() : field.clicked())
        }
        for (const picture of root.itemsIn(place, item => item instanceof FormPicture)) {
            const before = root.popups().length
            root.named(qsTrId("Add Image")).clicked() // it may be scrolled out of view
            root.press(qsTrId("Upload new image"))
            tryVerify(() => !root.isShown(qsTrId("Upload new image")) && root.popups().length > before) // the menu has gone, and the files are there
            keyClick(Qt.Key_Escape)
            tryVerify(() => root.popups().length <= before)
        }
    }
    function cleanupTestCase() { Translator.setLocale("en_US") }
}
