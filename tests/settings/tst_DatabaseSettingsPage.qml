import QtQuick
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "DatabaseSettingsPage"

    Component { id: page; DatabaseSettingsPage { anchors.fill: parent } }

    function fill(field: string, text: string) {
        const editor = root.named(field) as TextField
        editor.forceActiveFocus(Qt.TabFocusReason)
        editor.selectAll()
        root.write(text)
    }
    /// By the keyboard: a dialog that is opening still moves.
    function toggle(name: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Space)
    }
    function init() { createTemporaryObject(page, window.contentItem) }
    function cleanup() { root.closeMessages() }
    function test_savesWhatMakesSense() {
        const save = root.named("Save"), number = "Max number of backup folders"
        verify(!save.enabled)
        root.fill(number, "7")
        verify(save.enabled)
        root.fill(number, "100")
        verify(!save.enabled)

        root.fill(number, "1001")
        root.press("Save")
        root.named("Backup max number must be between 1 and 1000")
        verify(save.enabled)
        root.fill(number, "9")
        root.press("Save")
        root.named("Saved successfully")
        tryVerify(() => !save.enabled)
        createTemporaryObject(page, window.contentItem)
        compare(root.named(number).text, "9")
    }
    function test_resetAsksTwiceAndEndsAtTheSignIn() {
        const items = "Items •  Records: 0", documents = "Documents & transactions •  Records: 0"
        root.toggle("Reset database")
        root.toggle(items)
        verify(root.named(documents).checked)
        root.toggle(documents)
        verify(!root.named(items).checked)
        root.toggle("Full reset (select everything below)")
        verify(root.named(items).checked)
        const accept = root.named("Reset selected data")
        verify(!accept.enabled)
        root.toggle("I understand this permanently deletes the selected data. A backup will be created first.")
        verify(accept.enabled)
        root.toggle("Reset selected data")

        tryVerify(() => window.activeFocusItem?.Accessible.name === "Username")
        root.write(" admin ")
        keyClick(Qt.Key_Return)
        root.write("wrong")
        keyClick(Qt.Key_Return)
        root.named("Incorrect password (\u2068admin\u2069)")
        root.write("secret")
        keyClick(Qt.Key_Return)
        root.toggle("OK")
        tryCompare(Session, "state", Session.SignedOut)
        tryVerify(() => !root.isShown("OK"))

        Session.signIn("admin", "secret")
        tryCompare(Session, "state", Session.SignedIn)
    }
}
