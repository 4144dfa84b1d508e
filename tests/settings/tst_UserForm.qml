import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "UserForm"

    property var saved: null

    Component {
        id: userFields

        UserFields {
            id: fields

            property string userId

            width: 900
            editor: RecordEditor { list: Session.lists.users; recordId: fields.userId }
        }
    }

    function fill(field: string, text: string) {
        root.named(field).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function init() {
        root.saved = null
        Session.lists.users.load()
        tryVerify(() => Session.lists.users.loaded)
    }
    function cleanup() {
        tryVerify(() => !root.isShown("Save"))
        root.closeMessages()
    }
    function test_staysOpenUntilItIsSaved() {
        Forms.open(Session.lists.users, "", record => root.saved = record)
        tryVerify(() => window.activeFocusItem.Accessible.name === "First name")
        root.named("Add user")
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
    function test_withoutAPasswordOnlyAfterAQuestion() {
        Forms.open(Session.lists.users, "", record => root.saved = record)
        root.fill("First name", "Omar")
        root.fill("Username", "omar")
        root.named("Role").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Return)
        root.press("Sales")
        tryVerify(() => !root.isShown("Search"))
        root.fill("Level", "200")
        root.press("Save")
        root.named("The level must be from 1 to 100")
        compare(Messages.rowCount(), 0)
        root.fill("Level", "20")
        for (const answer of ["Enter a password", "Save without a password"]) {
            compare(root.saved, null)
            root.press("Save")
            root.press(answer)
            tryVerify(() => !root.isShown(answer))
        }
        tryVerify(() => root.saved?.level === 20)
    }
    function test_passwordGoesAlongOnlyWhereItIsWanted_data() {
        return [
            { tag: "kept", id: true, change: false, typed: "", saved: undefined },
            { tag: "changed", id: true, change: true, typed: "new", saved: "new" },
            { tag: "emptied", id: true, change: true, typed: "", saved: "" },
            { tag: "new user", id: false, change: false, typed: "first", saved: "first" }
        ]
    }
    function test_passwordGoesAlongOnlyWhereItIsWanted(row) {
        const fields = createTemporaryObject(userFields, window.contentItem, { userId: row.id ? Session.lists.users.ids()[0] : "" })
        root.named("Password")
        compare(root.isShown("Change password"), row.id)
        if (row.change)
            root.press("Change password")
        if (row.typed !== "") {
            root.fill("Password", row.typed)
            verify(!fields.check())
            root.fill("Confirm password", row.typed)
        }
        compare(fields.editor.values.password, row.saved)
    }
}
