pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "RecordTable"

    property var pressed: []

    RecordTable {
        id: table

        anchors.fill: parent
        rows: model
        TableColumn { key: "name"; title: "Name"; share: 2 }
        FigureColumn { key: "price"; title: "Price"; choice: "Price" }
        TableColumn { title: "Actions"; width: 100; TableCell { id: actions; Button { text: "+" + actions.record?.name; onClicked: root.pressed.push(actions.index) } } }
        onChosen: row => root.pressed.push("chosen " + row)
        onOpened: row => root.pressed.push("opened " + row)
    }
    ListModel { id: model }
    ListModel { id: nextBill }

    function init() {
        root.pressed = []
        model.clear()
        for (const [name, price] of [["Milk", 7.5], ["Rice", 62], ["Sugar", 1005.25]])
            model.append({ name: name, price: price })
    }
    function leftOf(name: string): real { return root.settled(root.named(name)).mapToItem(table, 0, 0).x }

    function test_columns() {
        const free = table.width - 2 * table.inset - 100
        compare(table.widthOf(table.columns[0]), Math.floor(free * 2 / 3))
        verify(leftOf("Milk") < leftOf("7.5") && leftOf("7.5") < leftOf("+Milk"))
        table.LayoutMirroring.enabled = true
        table.LayoutMirroring.childrenInherit = true
        verify(leftOf("Milk") > leftOf("7.5") && leftOf("7.5") > leftOf("+Milk"))
        verify(leftOf("Name") > leftOf("Price"))
        table.LayoutMirroring.enabled = false

        table.chooseColumns()
        root.named("Show Columns")
        root.named("Price").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Space)
        tryVerify(() => !root.isShown("62"))
        keyClick(Qt.Key_Space)
        root.named("62")
        root.press("Apply")
        tryVerify(() => !root.isShown("Apply"))
    }
    function test_figuresStandOnTheirPoints() {
        const pointOf = text => {
            const figure = root.settled(root.named(text)) as Figure
            return figure.mapToItem(table, figure.width - figure.pointRoom, 0).x
        }
        compare(pointOf("62"), pointOf("7.5"))
        compare(pointOf("1005.25"), pointOf("7.5"))
    }
    function test_rowsAndTheirControls() {
        root.press("+Rice")
        root.press("Rice")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Home)
        keyClick(Qt.Key_Space)
        model.setProperty(0, "name", "Cream")
        root.press("+Cream")
        compare(root.pressed, [1, "chosen 1", "opened 2", "chosen 0", 0])
    }
    function test_tabStopsOnlyAtTheCurrentRow() {
        root.press("Milk")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Tab)
        verify(root.named("+Rice").activeFocus)
        keyClick(Qt.Key_Tab)
        verify(!root.named("+Sugar").activeFocus)
    }
    function test_showsNoRowOfTheModelBefore() {
        root.named("Milk")
        table.rows = nextBill
        tryVerify(() => !root.isShown("Milk"))
        for (const name of ["Oil", "Salt"])
            nextBill.append({ name: name, price: 1 })
        root.named("Oil")
        root.named("Salt")
        verify(!root.isShown("Rice"))
        table.rows = model
        root.named("Milk")
        model.remove(0) // whose row now waits to be used again
        tryVerify(() => !root.isShown("Milk"))
        table.rows = nextBill
        root.named("Salt")
        root.press("+Oil")
        compare(root.pressed, [0])
        table.rows = model
    }
}
