import QtQuick
import Talvoro.App
import Talvoro.Session
import Talvoro.Ui
import "../testing"

/// A further shop: the first one is made by the same pages.
UiTestCase {
    id: root

    name: "FirstRun"

    property string oasis

    SessionPage { anchors.fill: parent; focus: true }

    function initTestCase() { root.oasis = Session.settings.currentPOS }
    function init() {
        Translator.setLocale("en")
        Session.switchPosProfile(root.oasis)
        tryCompare(Session, "state", Session.SignedOut)
        root.press("Oasis")
        root.press("Add")
        root.named("Choose your language")
    }

    function test_leavingItHarmsNothing() {
        root.press("العربية")
        compare(Translator.locale, "ar")
        compare(Application.layoutDirection, Qt.RightToLeft)
        root.press("إلغاء")
        root.named("Oasis")
        root.named("Log in")
    }
    function test_makesAShopAndKeepsWhatWasTyped() {
        root.press("Select and continue")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Shop name")
        root.write("")
        verify(!root.named("Next").enabled)
        root.write("Harbour")
        keyClick(Qt.Key_Return)

        tryVerify(() => window.activeFocusItem.Accessible.name === "First name")
        root.write("Salma")
        root.press("Back")
        root.press("Back")
        root.press("Select and continue")
        compare(root.named("Shop name").text, "Harbour")
        root.press("Next")
        compare(root.named("First name").text, "Salma")
        root.press("Save")
        root.press("Yes") // without a password
        tryVerify(() => !root.isShown("Yes")) // while it fades, it still takes all clicks
        root.named("Harbour")
        root.write("admin")
        root.press("Log in")
        root.named("Menu")
        compare(Session.user.firstName, "Salma")
    }
    function cleanupTestCase() {
        Session.switchPosProfile(root.oasis)
        tryCompare(Session, "state", Session.SignedOut)
    }
}
