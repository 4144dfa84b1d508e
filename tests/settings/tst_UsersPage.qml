import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Catalogue
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "UsersPage"

    property var saved: null

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: users; UsersPage { anchors.fill: parent; focus: true } }
    Component { id: units; UnitsPage { anchors.fill: parent; focus: true } }
    Component { id: picker; RecordPicker { width: 300 } }
    Component { id: unitPicker; RecordPicker { label: "Unit"; list: Session.lists.units } }
    Component { id: editor; RecordEditor { onSaved: record => root.saved = record; onFailed: message => root.fail(message) } }

    function add(list: RecordList, values: var): var {
        root.saved = null
        createTemporaryObject(editor, root, { list: list, preset: values }).save()
        tryVerify(() => root.saved !== null)
        return root.saved
    }
    function signIn(name: string, password: string) {
        Session.signOut()
        tryCompare(Session, "state", Session.SignedOut)
        Session.signIn(name, password)
        tryCompare(Session, "state", Session.SignedIn)
    }
    function cleanup() {
        tryVerify(() => !root.isShown("Save"))
        root.closeMessages()
    }
    function test_filters() {
        const role = Session.user.role
        root.add(Session.lists.users, { firstName: "Laila", lastName: "Saad", username: "ls", role: role, isActive: false })
        root.add(Session.lists.users, { firstName: "Karim", username: "karim", role: role })
        createTemporaryObject(users, place)
        root.named("Karim")
        verify(!root.isShown("Laila Saad"))

        for (const [choice, karim, laila] of [["Inactive", false, true], ["Both", true, true]]) {
            root.press("View options")
            root.press("Search filters")
            root.press(choice)
            root.press("Show results")
            tryVerify(() => !root.isShown("Show results") && root.isShown("Karim") === karim && root.isShown("Laila Saad") === laila)
        }
        for (const text of ["LAI", "saa", "ls"]) {
            root.press("Search")
            keyClick(Qt.Key_A, Qt.ControlModifier)
            root.write(text)
            tryVerify(() => !root.isShown("Karim") && root.isShown("Laila Saad"))
        }
    }
    function test_pickersAreNarrowedOnTheirOwn() {
        const role = Session.user.role
        root.add(Session.lists.users, { firstName: "Nadia", username: "nadia", role: role })
        root.add(Session.lists.users, { firstName: "Huda", username: "huda", role: role, isActive: false })
        const page = createTemporaryObject(users, place)
        const shown = name => root.search(page, name) !== null
        const narrow = choice => {
            root.press("View options")
            root.press("Search filters")
            root.press(choice)
            root.press("Show results")
            tryVerify(() => !root.isShown("Show results"))
        }
        narrow("Inactive")
        tryVerify(() => shown("Huda") && !shown("Nadia"))
        createTemporaryObject(picker, place, { label: "User", list: Session.lists.users })
        root.press("User")
        root.named("Nadia")
        narrow("Both")
        tryVerify(() => root.isShown("Nadia") && !shown("Nadia"))
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Nadia"))
        narrow("Active")
    }
    function test_nobodyDeletesThemselves() {
        createTemporaryObject(users, place)
        root.press("Admin")
        keyClick(Qt.Key_Delete)
        root.named("You can't delete the account that you are logged in with")
        verify(!root.isShown("Yes"))
    }
    function test_onesOwnRoleIsOnlyShown() {
        const role = root.add(Session.lists.roles, { name: "Clerk", permissions: ["canAddUsers"] })
        const clerk = root.add(Session.lists.users, { firstName: "Adam", username: "adam", role: role, password: "till" })
        root.signIn("adam", "till")
        for (const [id, title, enabled] of [["", "Add user", true], [clerk.id, "Edit user", false]]) {
            Forms.open(Session.lists.users, id, null)
            root.named(title)
            for (const field of ["Role", "Level", "Active or inactive"])
                compare(root.named(field).enabled, enabled, field)
            tryVerify(() => window.activeFocusItem.Accessible.name === "First name")
            keyClick(Qt.Key_Escape)
            tryVerify(() => !root.isShown("Save"))
        }
        root.signIn("admin", "secret")
    }
    function test_withoutTheRightNothingOpens() {
        const role = root.add(Session.lists.roles, { name: "Till", permissions: ["canShowUnits"] })
        root.add(Session.lists.users, { firstName: "Mona", username: "mona", role: role, password: "till" })
        root.signIn("mona", "till")

        const page = createTemporaryObject(units, place)
        root.press("kg")
        for (const name of ["Add", "Edit", "Delete"])
            verify(!root.named(name).enabled, name)
        root.doubleClick("g")
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Delete)
        Forms.open(Session.lists.units, "", null)
        Forms.open(Session.lists.units, page.list.ids()[0], null)
        page.destroy()
        tryVerify(() => !root.isShown("Search"))
        createTemporaryObject(unitPicker, place)
        root.named("Unit")
        for (const name of ["Save", "Yes", "Add"])
            verify(!root.isShown(name), name)
        for (const [list, needed, offered] of [["documents", false, false], ["documents", true, true], ["shifts", false, false], ["clients", false, false], ["paymentMethods", false, true]]) {
            const field = createTemporaryObject(picker, place, { list: Session.lists[list], needed: needed })
            compare(field.enabled, offered, list)
            field.destroy()
        }
        wait(0) // until they have gone: the lists do, too
        root.signIn("admin", "secret")
    }
}
