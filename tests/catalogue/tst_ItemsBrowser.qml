import QtQuick
import Talvoro.Catalogue
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ItemsBrowser"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: editorComponent; RecordEditor { property int saves: 0; onSaved: ++saves; onFailed: message => console.error(message) } }
    Component { id: picker; RecordPicker { label: "goods"; list: Session.lists.items; several: true; onPicked: records => this.records = records } }
    Component {
        id: till

        FocusScope {
            property alias browser: browser
            property alias note: note
            property var picked: []

            anchors.fill: parent
            focus: true

            ItemsBrowser { id: browser; anchors { fill: parent; topMargin: 60 } focus: true; place: "POSPage"; onPicked: item => parent.picked.push(item.name) }
            TextField { id: note; label: "note"; width: 300 }
        }
    }

    function add(list: RecordList, values: var): string {
        const editor = createTemporaryObject(editorComponent, root, { list: list })
        tryVerify(() => editor.ready)
        for (const key in values)
            editor.set(key, values[key])
        editor.save()
        tryCompare(editor, "saves", 1)
        return editor.values.id
    }

    /// Once the rows have come, and the groups above them stand still.
    function showGroups(browser: ItemsBrowser) {
        browser.look.viewType = "group"
        tryVerify(() => {
            const grid = browser.view
            return grid?.count === 13 && grid.originY < 0 && grid.contentY === grid.originY && root.named("Infusions").mapToItem(null, 0, 0).y > 0
        })
    }

    function initTestCase() {
        const drinks = root.add(Session.lists.itemGroups, { title: "Infusions" })
        const group = Session.lists.itemGroups.record(drinks)
        root.add(Session.lists.items, { name: "Karkade", codes: ["62810001", "810003"], group: group })
        root.add(Session.lists.items, { name: "Cold karkade", codes: ["62810002"], group: group })
        root.add(Session.lists.items, { name: "Extra virgin olive oil, 750 ml", group: group, "salePriceList.0.value": 1234.5 })
        root.add(Session.lists.items, { name: "Men's long-sleeved cotton shirt, dark blue, Egyptian cloth, size XL", group: group })
        root.add(Session.lists.items, { name: "Sumac", codes: ["62810003"], group: null })
        for (let i = 0; i < 12; ++i) // more than there is room for
            root.add(Session.lists.items, { name: "other " + i, group: null })
    }
    function init() { Session.lists.itemGroups.openId = "" }
    function cleanup() { root.closeMessages() }

    function test_scannedWhereverTheFocusIs() {
        const page = createTemporaryObject(till, place)
        root.named("Sumac")
        const codes = ["62810001", "62810002", "62810003", "62810002"]
        for (const code of codes) // faster than they are found
            Keyboard.scan(code)
        tryCompare(page.picked, "length", 4)
        compare(page.picked.join(), "Karkade,Cold karkade,Sumac,Cold karkade")

        page.note.forceActiveFocus()
        root.write("for Omar")
        Keyboard.scan("62810003")
        tryCompare(page.picked, "length", 5)
        compare(page.note.text, "for Omar")
        Keyboard.scan("99999999")
        tryVerify(() => Messages.rowCount() === 1)
        verify(Messages.data(Messages.index(0, 0), Qt.UserRole + 3).includes("99999999"))
    }
    function test_scannedWhileTheProgramIsBusy() {
        const page = createTemporaryObject(till, place)
        root.named("Sumac")
        Keyboard.type("62810003\n", 20, 70)
        tryCompare(page.picked, "length", 1)
        compare(page.picked[0], "Sumac")
        Keyboard.type("62", 10) // and there a bad radio stops
        Keyboard.rest(200)
        Keyboard.scan("810003")
        tryCompare(page.picked, "length", 2)
        compare(page.picked[1], "Sumac")
        tryCompare(window.activeFocusItem, "text", "")
    }
    function test_typedAndSubmitted() {
        const page = createTemporaryObject(till, place)
        root.named("Sumac")
        root.write("suma")
        keyClick(Qt.Key_Return)
        tryCompare(page.picked, "length", 1)
        root.write("karkade") // two are called so: Enter leads to them
        tryVerify(() => !root.isShown("Sumac"))
        keyClick(Qt.Key_Return)
        tryVerify(() => window.activeFocusItem.Accessible.name === "Karkade")
        keyClick(Qt.Key_Return)
        compare(page.picked.join(), "Sumac,Karkade")
    }
    function test_aFingerPicksAndOpensNoMenu() {
        const page = createTemporaryObject(till, place)
        const tile = root.settled(root.named("Sumac"))
        for (let taps = 1; taps <= 2; ++taps) {
            const finger = touchEvent(tile)
            finger.press(0, tile).commit()
            finger.release(0, tile).commit()
            tryCompare(page.picked, "length", taps)
            verify(!root.isShown("Edit " + Translator.isolated("Sumac")))
            wait(Application.styleHints.mouseDoubleClickInterval)
        }
        mouseClick(tile, tile.width / 2, tile.height / 2, Qt.RightButton)
        root.named("Edit " + Translator.isolated("Sumac"))
        keyClick(Qt.Key_Escape)
    }
    function test_keysReachOnlyWhatWasSearched() {
        const page = createTemporaryObject(till, place)
        root.named("Sumac")
        root.write("suma")
        keyClick(Qt.Key_Down) // before it has been found
        keyClick(Qt.Key_Return)
        tryCompare(page.picked, "length", 1)
        page.browser.bar.focusSearch()
        root.write("olive")
        keyClick(Qt.Key_Down)
        tryVerify(() => window.activeFocusItem.Accessible.name.startsWith("Extra virgin"))
        keyClick(Qt.Key_Return)
        compare(page.picked.join(), "Sumac,Extra virgin olive oil, 750 ml")
    }
    function test_nameAndPriceAreInSight_data(): var {
        return [
            { tag: "list at 1024", viewType: "list", width: 308 }, { tag: "list at 1366", viewType: "list", width: 594 },
            { tag: "grid at 1024", viewType: "grid", width: 308 }, { tag: "grid at 1366", viewType: "grid", width: 594 },
            { tag: "table at 1024", viewType: "table", width: 308 }, { tag: "table at 1366", viewType: "table", width: 594 }
        ]
    }
    function test_nameAndPriceAreInSight(data: var) {
        const page = createTemporaryObject(till, place)
        page.anchors.fill = undefined
        page.width = data.width
        page.height = 600
        page.browser.look.viewType = data.viewType
        tryVerify(() => (page.browser.table !== null) === (data.viewType === "table"))
        compare(root.cutTexts(root.settled(root.named("Extra virgin olive oil, 750 ml"))), [])
        if (data.viewType !== "table") // else M and XL are the same
            compare(root.cutTexts(root.settled(root.named("Men's long-sleeved cotton shirt, dark blue, Egyptian cloth, size XL"))), [])
        const price = root.settled(root.named("1234.5"))
        verify(price.mapToItem(page, price.width, 0).x <= data.width)
        page.browser.look.viewType = "grid"
    }
    function test_rightClickOffersWhatCanBeDone() {
        const page = createTemporaryObject(till, place)
        for (const viewType of ["grid", "list"]) {
            page.browser.look.viewType = viewType
            mouseClick(root.settled(root.named("Sumac")), undefined, undefined, Qt.RightButton)
            root.named("Edit " + Translator.isolated("Sumac"))
            root.named("Delete " + Translator.isolated("Sumac"))
            keyClick(Qt.Key_Escape)
            tryVerify(() => !root.isShown("Delete " + Translator.isolated("Sumac")))
        }
        page.browser.groupsEditable = true
        root.showGroups(page.browser)
        mouseClick(root.settled(root.named("Infusions")), undefined, undefined, Qt.RightButton)
        root.named("Edit")
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Edit"))
        compare([page.picked.length, Session.lists.itemGroups.openId], [0, ""]) // it was no click
        page.browser.look.viewType = "grid"
    }
    function test_fieldTakesScannedCodes() {
        const field = createTemporaryObject(picker, place)
        root.press("goods")
        root.named("Sumac")
        Keyboard.scan("62810003")
        tryCompare(field, "text", "Sumac")
        root.press("Cold karkade")
        compare(field.records.length, 2)
        Keyboard.scan("62810003")
        tryCompare(field, "text", "Cold karkade")
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Sumac"))
    }
    function test_groups() {
        const page = createTemporaryObject(till, place)
        root.showGroups(page.browser)
        verify(!root.isShown("Karkade"))
        root.press("Infusions")
        root.named("Cold karkade")
        tryVerify(() => !root.isShown("Sumac"))
        Keyboard.scan("62810003") // lies elsewhere
        tryCompare(page.picked, "length", 1)
        page.browser.bar.searchText = ""
        root.press("Back")
        root.named("Sumac")
        page.browser.look.viewType = "grid"
    }
    function test_ungroupedItemJoinsTheOpenGroup() {
        const id = root.add(Session.lists.items, { name: "Loose tea", group: null })
        Session.lists.itemGroups.openId = Session.lists.itemGroups.ids().find(id => Session.lists.itemGroups.record(id).title === "Infusions")
        const editor = createTemporaryObject(editorComponent, root, { list: Session.lists.items, recordId: id })
        tryVerify(() => editor.ready && editor.value("name") === "Loose tea")
        compare(editor.value("group.title"), "Infusions")
        verify(!editor.changed) // closing the form asks nothing
        editor.save()
        tryCompare(editor, "saves", 1)
        compare(Session.lists.items.record(id).group.title, "Infusions")
    }
    function test_placesKeepTheirLook() {
        const page = createTemporaryObject(till, place)
        page.browser.look.viewType = "list"
        const other = createTemporaryObject(till, place)
        compare(other.browser.viewType, "list")
        other.browser.place = "ItemsPage"
        compare(other.browser.viewType, "grid")
        verify(other.browser.look.costPrice && !page.browser.look.costPrice)
        page.browser.look.viewType = "grid"
    }
}
