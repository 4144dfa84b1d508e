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
        tryVerify(() => window.activeFocusItem.Accessible.name === "Username")
        root.write("admin")
        keyClick(Qt.Key_Return)
        root.write("a guess")
        keyClick(Qt.Key_Return)
        root.named("Incorrect password (\u2068admin\u2069)")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Password")
        compare(Session.state, Session.SignedOut)
        root.write("secret")
        keyClick(Qt.Key_Return)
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
    function test_asksNobodyWhereTheShopIsLost() {
        ignoreWarning("database missing")
        Session.switchPosProfile("POS-1")
        root.press("Choose another shop")
        root.press("Add")
        root.named("Choose your language")
    }
    function test_makesAShopAndKeepsWhatWasTyped() {
        root.press("Select and continue")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Shop name")
        verify(root.named("Shop name").text !== "")
        root.write("")
        verify(!root.named("Next").enabled)
        root.write("Harbour")
        keyClick(Qt.Key_Return)

        tryVerify(() => window.activeFocusItem.Accessible.name === "Password") // all else has an answer
        root.named("First name").forceActiveFocus(Qt.TabFocusReason)
        root.write("Salma")
        root.press("Back")
        root.press("Back")
        root.press("Select and continue")
        compare(root.named("Shop name").text, "Harbour")
        root.press("Next")
        compare(root.named("First name").text, "Salma")
        for (const answer of ["Enter a password", "Save without a password"]) {
            root.named("First name").forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Return)
            tryVerify(() => root.named("Enter a password").activeFocus, "nobody leaves the shop open by pressing Enter")
            root.press(answer)
            tryVerify(() => !root.isShown("Enter a password")) // while it fades, it still takes all clicks
        }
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
