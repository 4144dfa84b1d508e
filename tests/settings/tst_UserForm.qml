import QtQuick
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "UserForm"

    property var saved: null

    function fill(field: string, text: string) {
        let item = root.named(field)
        while (!(item instanceof TextField)) // a password's name belongs to an item in it
            item = item.parent
        item.forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function init() {
        root.saved = null
        Session.lists.users.load()
        tryVerify(() => Session.lists.users.loaded)
    }
    function cleanup() {
        Forms.closeAll()
        tryVerify(() => !root.isShown("Save"))
        while (Messages.rowCount() > 0)
            Messages.close(Messages.data(Messages.index(0, 0), Qt.UserRole))
    }
    function test_staysOpenUntilItIsSaved() {
        Forms.open(Session.lists.users, "", record => root.saved = record)
        tryVerify(() => window.activeFocusItem.Accessible.name === "First name")
        root.press("Save")
        root.named("Please complete the required fields: First name, Username, Role")

        root.fill("First name", "Salma")
        root.fill("Username", "admin")
        root.fill("Password", "secret")
        root.fill("Confirm password", "secrte")
        root.named("Role").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Return)
        root.press("Sales")
        tryVerify(() => !root.isShown("Search"))
        keyClick(Qt.Key_Escape)
        root.press("No")
        root.press("Save")
        root.named("The passwords don't match")
        root.fill("Confirm password", "secret")
        keyClick(Qt.Key_Return)
        root.named("This username already exists")
        compare(root.saved, null)

        compare(root.named("First name").text, "Salma")
        root.fill("Username", "salma")
        keyClick(Qt.Key_Return)
        tryVerify(() => root.saved !== null)
        compare([root.saved.firstName, root.saved.role.name, root.saved.level], ["Salma", "Sales", 1])
        tryVerify(() => !root.isShown("Save"))
    }
}
