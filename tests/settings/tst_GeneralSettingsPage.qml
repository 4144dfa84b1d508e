import QtQuick
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "GeneralSettingsPage"

    property GeneralSettingsPage page

    Component { id: settingsPage; GeneralSettingsPage { anchors.fill: parent; focus: true } }

    function pick(field: string, record: string) {
        root.press(field)
        root.press(record)
        tryVerify(() => !root.isShown("Search"))
    }
    function save() {
        root.press("Save")
        tryVerify(() => !root.page.editor.changed)
    }
    function init() { root.page = createTemporaryObject(settingsPage, window.contentItem) }
    function cleanup() { root.closeMessages() }
    function test_whatIsChangedBackNeedsNoSaving() {
        const save = root.named("Save")
        verify(!save.enabled)
        const posName = root.named("Shop name")
        posName.forceActiveFocus(Qt.TabFocusReason)
        for (const name of ["Harbour", "Oasis"]) {
            posName.selectAll()
            root.write(name)
            verify(save.enabled)
            keyClick(Qt.Key_Return)
            tryVerify(() => !save.enabled && !save.busy)
            compare(Session.settings.posName, name)
        }
        posName.selectAll()
        root.write("Harbour")
        verify(save.enabled)
        posName.selectAll()
        root.write("Oasis")
        verify(!save.enabled)

        const scale = root.named("UI scale")
        scale.forceActiveFocus(Qt.TabFocusReason)
        for (let i = 0; i < 3; ++i)
            keyClick(Qt.Key_Right)
        compare(scale.valueText, "106%")
        verify(save.enabled)
        for (let i = 0; i < 3; ++i)
            keyClick(Qt.Key_Left)
        verify(!save.enabled)

        root.press("Sales & workflow")
        const credit = root.named("Selling on credit")
        credit.choose(false)
        verify(save.enabled)
        credit.choose(true)
        verify(!save.enabled)
    }
    function test_aNewLanguageIsSpokenAtOnce() {
        const english = Session.settings.defaultLanguageId
        root.press("Sales & workflow")
        root.pick("Default cost pricing", "New cost")
        root.press("General")
        root.pick("Shop language", "العربية (ليبيا)")
        compare(Translator.locale, "en_US")
        root.press("Save")
        root.named("لغة المتجر")
        verify(Application.layoutDirection === Qt.RightToLeft)
        root.press("البيع وسير العمل")
        compare(root.named("طريقة حساب التكلفة").displayText, "التكلفة الجديدة")
        compare(Session.settings.defaultPricingOption, "newCost")
        root.page.editor.set("defaultLanguageId", english)
        root.page.editor.save()
        tryCompare(Translator, "locale", "en_US")
    }
    function test_aShopWithoutANameIsNoReasonToRefuseTheRest() {
        const posName = root.named("Shop name") as TextField
        posName.forceActiveFocus(Qt.TabFocusReason)
        posName.selectAll()
        keyClick(Qt.Key_Delete)
        root.press("Hardware")
        root.press("Save")
        tryVerify(() => !root.page.editor.changed)
        compare(Session.settings.posName, "")
        root.page.editor.set("posName", "Oasis")
        root.save()
    }
    function test_defaultsThatMayBeEmpty() {
        root.press("Sales & workflow")
        const method = root.named("Default payment method")
        tryCompare(method, "text", "Cash")
        root.pick("Default inventory", "Main") // chosen again it stays
        compare(root.named("Default inventory").text, "Main")
        verify(!root.named("Save").enabled)
        method.forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Delete)
        compare(method.text, "")
        root.save()
        compare(Session.settings.defaultPaymentMethod, null)
        verify(Session.settings.defaultInventory !== null)
    }
    function test_mutedSoundsGoBackToTheirVolume() {
        root.press("Sounds")
        const warning = root.named("A warning is shown")
        const mute = root.search(warning.parent, "Mute")
        warning.forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Left)
        keyClick(Qt.Key_Left)
        compare(warning.valueText, "60%")
        mouseClick(root.settled(mute))
        compare([warning.valueText, mute.text], ["0%", "Unmute"])
        mouseClick(root.settled(mute))
        compare([warning.valueText, mute.text], ["60%", "Mute"])
        root.save()
        compare(Session.settings.warningSounds, 0.6)
    }
}
