import QtQuick
import Talvoro.Session
import Talvoro.Ui
import "../testing"

/// A hundred thousand records behave as ten do.
UiTestCase {
    id: root

    name: "PagedList"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: pageComponent; ListPage { anchors.fill: parent; focus: true; title: "notes"; list: Session.lists.notes } }
    Component { id: pickerComponent; RecordPicker { label: "note"; list: Session.lists.notes; onPicked: records => this.records = records } }

    function test_page_data(): var { return [{ tag: "list" }, { tag: "grid" }, { tag: "table" }] }
    function test_page(row: var) {
        const list = Session.lists.notes
        list.viewType = row.tag
        createTemporaryObject(pageComponent, place)
        root.named("note 00000")
        root.press("Search")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_End)
        root.named("note 99999")
        keyClick(Qt.Key_PageUp)
        keyClick(Qt.Key_PageUp)
        tryVerify(() => !root.isShown("note 99999"))
        keyClick(Qt.Key_Home)
        root.named("note 00000")

        keyClick(Qt.Key_A, Qt.ControlModifier)
        tryCompare(list.selection, "count", 100000)
        keyClick(Qt.Key_A, Qt.ControlModifier)
        tryCompare(list.selection, "count", 0)

        const saveNote = text => {
            tryVerify(() => window.activeFocusItem.Accessible.name === "Note")
            root.write(text)
            root.press("Save")
            tryVerify(() => !root.isShown("Save"))
        }
        root.press("Add") // it shows at the end of the list
        saveNote("Added")
        root.press("Added")
        root.press("Edit")
        saveNote("Edited")
        root.press("Edited")
        root.press("Delete")
        root.press("Yes")
        tryVerify(() => !root.isShown("Edited") && !root.isShown("Yes"))

        root.press("Search")
        root.write("4711")
        root.named("note 04711")
        tryVerify(() => !root.isShown("note 99999"))
        root.write("")
        list.viewType = "list"
    }
    function test_picker() {
        const field = createTemporaryObject(pickerComponent, place)
        field.records = [{ id: "00000000000000000000c350", value: "note 50000" }]
        field.clicked()
        root.named("note 50000")
        root.press("note 49999")
        compare(field.text, "note 49999")
        tryVerify(() => !root.isShown("Search"))
    }
}
