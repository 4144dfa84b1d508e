import QtQuick
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ItemForm"

    readonly property var items: Session.lists.items
    property var saved: null

    function open(id: string) {
        Forms.open(root.items, id, record => root.saved = record)
        tryVerify(() => root.focusName() === "Name")
    }
    function focusName(): string { return window.activeFocusItem?.Accessible.name ?? "" }
    function type(text: string) { for (const letter of text) keyClick(letter) }
    function cleanup() {
        tryVerify(() => !root.isShown("Save"))
        root.closeMessages()
    }

    function test_manyByKeyboardAlone() {
        root.open("")
        for (const [name, code, price] of [["Tea", "11", "2"], ["Rice", "12", "3.5"], ["Salt", "", "1"]]) {
            tryVerify(() => root.focusName() === "Name")
            root.type(name)
            keyClick(Qt.Key_Return)
            tryVerify(() => root.focusName() === "Code")
            if (code !== "") { // as a scanner does it
                root.type(code)
                keyClick(Qt.Key_Return)
            }
            keyClick(Qt.Key_Return)
            tryVerify(() => root.focusName() === "Price")
            root.type(price)
            if (name === "Salt")
                break
            root.saved = null
            keyClick(Qt.Key_Return, Qt.ControlModifier)
            tryVerify(() => root.focusName() === "Name" && (window.activeFocusItem as TextField).text === "")
            verify(!root.isShown("Field required"))
        }
        keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("Save"))
        root.items.load()
        tryVerify(() => root.items.loaded)
    }
    function test_aTakenCodeNamesItsItem() {
        root.open("")
        root.type("Milk")
        keyClick(Qt.Key_Return)
        root.type("77")
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Return)
        tryVerify(() => root.saved?.name === "Milk")

        root.open("")
        root.type("Cream")
        keyClick(Qt.Key_Return)
        root.type("77")
        keyClick(Qt.Key_Return)
        tryVerify(() => Messages.rowCount() === 1)
        verify(Messages.data(Messages.index(0, 0), Qt.UserRole + 3).includes("Milk"))
        tryVerify(() => !root.isShown("77"))
        keyClick(Qt.Key_Escape)
        root.press("Yes")
    }
}
