import QtQuick
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Testing
import "../testing"

UiTestCase {
    id: root

    name: "CompanyPage"

    Component { id: companyPage; CompanyPage { anchors.fill: parent; focus: true } }

    function type(field: string, keys: string) {
        root.named(field).forceActiveFocus(Qt.TabFocusReason)
        Keyboard.type(keys, 120)
    }
    function test_firstSaveAddsAndLaterOnesEdit() {
        const page = createTemporaryObject(companyPage, window.contentItem)
        tryVerify(() => page.editor.ready)
        verify(!root.named("Save").enabled)
        root.type("Phone", "09a12")
        compare(root.named("Phone").text, "0912")
        root.type("City", "Tripoli")
        root.press("Save")
        root.named("Saved successfully")
        verify(!root.named("Save").enabled)

        root.named("Country").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Return)
        root.press("Libya")
        tryVerify(() => !root.isShown("Search"))
        root.press("Save")
        root.named("Edited successfully")
        const company = Session.lists.company.record("")
        compare([company.tel, company.address.city, company.address.country.flag], ["0912", "Tripoli", "LY"])
    }
}
