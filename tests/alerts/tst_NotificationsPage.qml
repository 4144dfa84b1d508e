import QtQuick
import Talvoro.App
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "NotificationsPage"

    SessionPage { anchors.fill: parent; focus: true }

    function init() {
        Session.setPreference("quickAccessItems", ["notifications"])
        Navigation.open("posPage") // a visit begins without a search
        Navigation.open("notifications")
    }
    function cleanupTestCase() {
        Session.setPreference("quickAccessItems", [])
        Navigation.open(Navigation.mainSection)
    }
    function moreOf(title: string): Item { return root.search(root.named(title), "More actions") }

    function test_readsANotificationAndFollowsIt() {
        verify(root.named("Rent is due").Accessible.description.startsWith("New notification"))
        tryCompare(Session.lists.notifications, "unseen", 0)
        root.doubleClick("Rent is due")
        root.named("To the landlord, before noon")
        root.named("Just now")
        root.press("Go to documents")
        tryCompare(Navigation, "section", "documents")
        tryVerify(() => !root.isShown("Go to documents"))
        Navigation.open("notifications")
        tryVerify(() => root.named("Rent is due").Accessible.description.startsWith("Read notification"))
    }
    function test_searchesInTitlesAlone() {
        root.named("Rent is due")
        root.write("landlord")
        root.named("Nothing found for " + Translator.isolated("landlord"))
        verify(!root.isShown("Rent is due"))
    }
    function test_theMenuOfARowDeletesIt() {
        mouseClick(root.settled(root.moreOf("Milk has run out")))
        root.named("View details") // the page has a "Delete", too
        root.press("Delete")
        root.press("Yes")
        tryVerify(() => !root.isShown("Milk has run out"))
        verify(root.isShown("Rent is due"))
    }
}
