import QtQuick
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "RolesPage"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: roles; RolesPage { anchors.fill: parent; focus: true } }

    function edit(name: string) {
        tryVerify(() => !root.isShown("Save"))
        root.doubleClick(name)
        tryVerify(() => window.activeFocusItem.Accessible.name === "Name")
    }
    function toggle(right: string) {
        root.named(right).forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Space)
    }
    function cleanup() {
        tryVerify(() => !root.isShown("Save"))
        root.closeMessages()
        Translator.setLocale("en_US")
        Session.lists.roles.selection.clearSelection()
    }
    function test_aFormFollowsTheLanguage() {
        createTemporaryObject(roles, place)
        root.press("Add")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Name")
        root.write("Cashier")
        root.toggle("Show documents")
        root.toggle("Add documents")
        root.toggle("Show documents")

        Translator.setLocale("ar_LY")
        compare(root.named("الاسم").text, "Cashier")
        for (const right of PermissionGroups.rights)
            verify(qsTrId(right) !== right && root.isShown(qsTrId(right)), right)
        verify(root.named("إضافة المستندات").checked)
        verify(!root.named("عرض المستندات").checked)
        root.press("حفظ")
        root.named("Cashier")
        const list = Session.lists.roles
        compare(list.record(list.ids()[list.count - 1]).permissions, ["canAddDocuments"])
    }
    function test_onesOwnRoleChangesAtOnce() {
        const page = createTemporaryObject(roles, place)
        for (const allowed of [false, true]) {
            root.edit("Admin")
            root.toggle("Add roles")
            root.press("Save")
            tryCompare(root.named("Add"), "enabled", allowed)
        }
        root.edit("Admin")
        root.toggle("Edit roles")
        root.press("Save")
        root.named("At least one active user must still be able to edit roles")
        root.toggle("Edit roles") // as it was
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Save"))
        verify(page.list.canEdit)
    }
}
