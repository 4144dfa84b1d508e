import QtQuick
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "RecordPicker"

    RecordPicker { id: picker; label: "unit"; list: Session.lists.units; onPicked: records => picker.records = records }

    function init() {
        picker.records = []
        picker.several = false
        picker.forceActiveFocus(Qt.TabFocusReason)
    }
    function cleanup() {
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Search"))
    }
    function test_oneClosesIt() {
        for (const name of ["gal", "mL"]) { // the second replaces the first
            keyClick(Qt.Key_Return)
            tryVerify(() => window.activeFocusItem.Accessible.name === "Search")
            root.write(name)
            root.named(name)
            keyClick(Qt.Key_Down)
            keyClick(Qt.Key_Return)
            tryVerify(() => !root.isShown("Search"))
            compare(picker.text, name)
        }
        keyClick(Qt.Key_Return)
        root.press("mL") // chosen again it stays
        tryVerify(() => !root.isShown("Search"))
        compare(picker.text, "mL")
        root.press("Clear")
        compare(picker.text, "")
    }
    function test_several() {
        picker.several = true
        keyClick(Qt.Key_Return)
        root.press("kg")
        root.press("g")
        compare(picker.text, "2 selected")
        root.press("kg")
        compare(picker.text, "g")
        root.press("Select all")
        compare(picker.records.length, picker.list.count)
        verify(root.isShown("Search"))
        compare(picker.list.selection.count, 0) // the page's own
    }
    function test_addedRecordIsChosen() {
        for (const [name, text] of [["Pallet", "Pallet"], ["Crate", "2 selected"]]) {
            root.press("Add")
            tryVerify(() => window.activeFocusItem.Accessible.name === "Name")
            root.write(name)
            keyClick(Qt.Key_Return)
            tryVerify(() => !root.isShown("Save"))
            compare(picker.text, text)
            picker.several = true
        }
    }
}
