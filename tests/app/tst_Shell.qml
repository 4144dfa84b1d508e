import QtQuick
import Talvoro.App
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Shell"

    SessionPage { anchors.fill: parent; focus: true }

    RecordEditor { id: item; property int saves: 0; list: Session.lists.items; onSaved: ++saves; onFailed: message => console.warn(message) }

    /// In the column of the settings; the page beside it may have the same name.
    function section(name: string): Item { return root.search(root.named("Back").parent, name) }
    function pressSection(name: string) {
        tryVerify(() => root.section(name) !== null)
        mouseClick(root.settled(root.section(name)))
    }

    function init() {
        if (Session.state === Session.SignedOut)
            Session.signIn("admin", "secret")
        tryCompare(Session, "state", Session.SignedIn)
        Session.setPreference("quickAccessItems", [])
        Navigation.open("settings")
    }

    function test_quickAccessMovesASectionToTheMenu() {
        root.pressSection("Quick access")
        const save = root.named("Save")
        verify(!save.enabled)
        root.press("Units")
        verify(save.enabled)
        root.press("Units")
        verify(!save.enabled, "all is as it was")
        root.press("Units")
        root.press("Save")
        tryVerify(() => !save.enabled)

        root.press("Back")
        compare(Navigation.section, Navigation.mainSection)
        root.press("Menu")
        root.named("Log out")
        root.press("Units")
        root.named("Add")
        compare(Navigation.section, "units")
        root.press("Settings")
        tryVerify(() => root.section("Quick access") && !root.section("Units"))
    }
    function test_anEmptyTillLeadsToItsItems() {
        for (const [inMenu, place] of [[[], "Settings"], [["items"], "Menu"]]) {
            Session.setPreference("quickAccessItems", inMenu)
            Navigation.open("posPage")
            root.named("Add them on the page “Items” in “" + Translator.isolated(place) + "”")
        }
    }
    function test_eachVisitOfAListBeginsInItsSearch() {
        const pages = ["clients", "documents", "expenses", "inventories", "items", "shifts"]
        Session.setPreference("quickAccessItems", pages)
        for (const page of pages.concat(pages)) {
            Navigation.open(page)
            tryVerify(() => window.activeFocusItem?.label === "Search", page)
            root.named("Menu").forceActiveFocus(Qt.MouseFocusReason) // as a click does
        }
    }
    function test_lowStockCoversNoMenuAndNoDialog() {
        Session.setPreference("quickAccessItems", ["units"])
        Navigation.open("units")
        tryVerify(() => item.ready)
        item.start()
        item.set("name", "Sugar")
        item.set("isService", false)
        item.set("minimumStock", 5)
        item.save()
        tryCompare(item, "saves", 1)
        const question = root.named("Low stock")
        root.press("Add")
        root.named("Cancel")
        tryVerify(() => question.mapToItem(null, 0, 0).y >= window.height)
        root.press("Cancel")
        tryVerify(() => question.mapToItem(null, 0, 0).y < window.height && !root.isShown("Cancel"))
        root.press("Settings") // stands in the same corner
        tryCompare(Navigation, "section", "settings")
        root.press("Later")
    }
    function test_unsavedSettingsAreDroppedOnlyAfterAYes() {
        const posName = root.named("Shop name")
        posName.forceActiveFocus(Qt.TabFocusReason)
        tryVerify(() => posName.activeFocus)
        root.write("Harbour")
        root.pressSection("Units")
        root.pressSection("General settings")
        compare(root.named("Shop name").text, "Harbour")
        verify(root.named("Save").enabled)
        root.press("Back")
        tryVerify(() => root.named("No").visualFocus)
        keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("No"))
        compare(Navigation.section, "settings")
        compare(root.named("Shop name").text, "Harbour")
        Navigation.open("units")
        Navigation.open("settings")
        compare(root.named("Shop name").text, "Oasis")
    }
    function test_pagesStayAsTheyWereLeft() {
        root.pressSection("Quick access")
        root.press("Units")
        root.pressSection("Units")
        root.named("Add")
        root.pressSection("Quick access")
        verify(root.named("Units").checked)
        Session.signOut()
        tryCompare(Session, "state", Session.SignedOut)
        Session.signIn("admin", "secret")
        tryCompare(Session, "state", Session.SignedIn)
        Navigation.open("settings")
        root.pressSection("Quick access")
        tryVerify(() => !root.named("Units").checked, "nothing outlasts its user")
    }
    function test_whatAMessageOffersLeavesWithItsUser() {
        Messages.showErrorToast("The printer is out of paper")
        Messages.showSuccessToast("Sold", { text: "Print the bill", icon: "printer", action: () => {} })
        root.named("Print the bill")
        Session.signOut()
        tryCompare(Session, "state", Session.SignedOut)
        tryVerify(() => !root.isShown("Print the bill"))
        verify(root.isShown("The printer is out of paper"))
    }
}
