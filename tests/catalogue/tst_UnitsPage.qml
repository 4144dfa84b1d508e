import QtQuick
import Talvoro.Session
import Talvoro.Catalogue
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "UnitsPage"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: units; UnitsPage { anchors.fill: parent; focus: true } }
    Component { id: roles; ListPage { anchors.fill: parent; focus: true; list: Session.lists.roles } }

    function cleanup() {
        tryVerify(() => !root.isShown("Yes") && !root.isShown("Save"))
        root.closeMessages()
        Translator.setLocale("en_US")
    }
    function test_everythingByKeyboard() {
        createTemporaryObject(units, place)
        root.press("Add")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Name")
        verify(!root.named("Save").enabled)
        root.write("Zebra")
        keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("Save"))

        root.press("Search")
        root.write("zeb")
        tryVerify(() => !root.isShown("kg"))
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        tryVerify(() => window.activeFocusItem.Accessible.name === "Name")
        root.write("Zebras")
        keyClick(Qt.Key_Return)
        tryVerify(() => root.isShown("Zebras") && !root.isShown("Save"))

        keyClick(Qt.Key_Space)
        verify(root.named("Zebras").selected)
        keyClick(Qt.Key_Delete)
        root.press("Yes")
        root.named("Nothing found for " + Translator.isolated("zeb"))
        tryVerify(() => window.activeFocusItem.Accessible.name === "Search") // not the row that is gone
    }
    function test_searchFollowsTheLanguage() {
        createTemporaryObject(units, place)
        root.press("Search")
        root.write("carton")
        tryVerify(() => !root.isShown("kg"))
        root.named("Carton")
        Translator.setLocale("ar_LY")
        root.named("لا توجد نتائج للبحث عن " + Translator.isolated("carton"))
        root.write("كرتو")
        keyClick(Qt.Key_A, Qt.ControlModifier)
        root.write("كرتو")
        root.named("كرتونة")
    }
    function test_eachVisitBeginsWithNothingTicked() {
        const page = createTemporaryObject(units, place)
        root.press("kg")
        root.press("g")
        page.visible = false
        page.visible = true
        tryVerify(() => !root.named("Delete").enabled && !root.named("kg").selected)
    }
    function test_mouse() {
        createTemporaryObject(units, place)
        root.press("kg")
        verify(root.named("Edit").enabled)
        root.press("g")
        verify(!root.named("Edit").enabled && root.named("Delete").enabled)
        root.press("Select all")
        compare(Session.lists.units.selection.count, Session.lists.units.count)
        root.press("Select all")
        compare(Session.lists.units.selection.count, 0)
        root.doubleClick("mL")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Name")
        compare((window.activeFocusItem as TextField).text, "mL")
        keyClick(Qt.Key_Escape) // nothing was changed
        tryVerify(() => !root.isShown("Save"))
    }
    function test_refusedDeletionSaysWhy() {
        createTemporaryObject(roles, place)
        root.press("Admin")
        root.press("Delete")
        root.press("Yes")
        tryVerify(() => Messages.rowCount() === 1)
        verify(Messages.data(Messages.index(0, 0), Qt.UserRole + 3).includes("Admin"))
        verify(root.named("Admin").selected)
    }
    function test_pageClosedWhileItLoads() {
        for (let i = 0; i < 3; ++i) {
            const page = units.createObject(place)
            page.destroy()
            wait(i)
        }
        createTemporaryObject(units, place)
        root.named("kg")
    }
}
