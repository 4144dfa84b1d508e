import QtQuick
import Talvoro.App
import Talvoro.Session
import "../testing"

UiTestCase {
    id: root

    name: "SignIn"

    SessionPage { anchors.fill: parent; focus: true }

    function init() {
        Session.signOut()
        root.named("Username").forceActiveFocus()
    }

    function test_refusalsLeadToTheFieldToCorrect_data() {
        return [{ tag: "no name", user: "", password: "secret", says: "Username required", focus: "Username" },
                { tag: "unknown", user: "salma", password: "secret", says: "No user with username (\u2068salma\u2069)", focus: "Username" },
                { tag: "wrong password", user: "admin", password: "Secret", says: "Incorrect password (\u2068admin\u2069)", focus: "Password" }]
    }
    function test_refusalsLeadToTheFieldToCorrect(data) {
        root.write(data.user)
        keyClick(Qt.Key_Tab)
        root.write(data.password)
        keyClick(Qt.Key_Return)
        tryVerify(() => root.isShown(data.says) || window.activeFocusItem.error === data.says)
        tryVerify(() => window.activeFocusItem.Accessible.name === data.focus)
        compare(Session.state, Session.SignedOut)
    }
    function test_aPressOnNothingEndsTyping() {
        const field = window.activeFocusItem
        mouseClick(window.contentItem, 100, 300)
        verify(!field.activeFocus)
    }
    function test_signsInAndOut() {
        root.write("admin")
        keyClick(Qt.Key_Tab)
        root.write("secret")
        keyClick(Qt.Key_Return)
        root.press("Menu")
        root.press("Log out")
        root.named("Log in")
        verify(!root.isShown("Menu"))
    }
}
