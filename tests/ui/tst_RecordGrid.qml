pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "RecordGrid"

    RecordGrid {
        id: grid

        anchors.fill: parent
        head: Rectangle { implicitHeight: 100 }
        model: ListModel { id: cells }
        delegate: Item { required property int number; width: grid.cellWidth; height: grid.cellHeight }
    }

    RecordGrid {
        id: tiles

        anchors.fill: parent
        visible: false
        model: ListModel { id: records }
        delegate: ViewRow { required property int index; required property string name; position: index; text: name; width: tiles.cellWidth; height: tiles.cellHeight }
    }

    function test_showsWhatComesAfterTheLastHasGone() {
        tiles.visible = true
        records.append([{ name: "one" }, { name: "two" }])
        for (const name of ["one", "two"])
            root.press(name)
        records.remove(0, 2)
        wait(0)
        records.append({ name: "three" })
        root.named("three")
        tiles.visible = false
    }
    function test_beginsWithItsHead_data(): var { return [{ tag: "without cells", count: 0 }, { tag: "with cells", count: 50 }] }
    function test_beginsWithItsHead(data: var) {
        cells.clear()
        for (let i = 0; i < data.count; ++i)
            cells.append({ number: i })
        grid.headerItem.item.implicitHeight = 3000 + data.count // it has been read, and needs more room than there is
        tryVerify(() => grid.contentHeight >= 3000 && grid.contentY === grid.originY)
        compare(grid.headerItem.mapToItem(grid, 0, 0).y, 0)
    }
}
