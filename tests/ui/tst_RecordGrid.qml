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
        rows: ListModel { id: cells }
        delegate: Item { required property int number; width: grid.cellWidth; height: grid.cellHeight }
    }

    RecordGrid {
        id: tiles

        anchors.fill: parent
        visible: false
        rows: ListModel { id: records }
        delegate: ViewRow { required property int index; required property string name; position: index; text: name; width: tiles.cellWidth; height: tiles.cellHeight }
    }

    ListModel { id: others; ListElement { name: "four" } ListElement { name: "five" } }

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
    function test_endsWhatTheWheelBeginsAfterARightClick() {
        tiles.visible = true
        records.clear()
        for (let i = 0; i < 60; ++i)
            records.append({ name: "tile " + i })
        mouseClick(root.named("tile 0"), 20, 20, Qt.RightButton)
        mouseWheel(tiles, 50, 50, 0, -120)
        tryVerify(() => tiles.contentY > tiles.originY)
        tryCompare(tiles, "moving", false)
        tiles.visible = false
    }
    function test_showsWhatIsScrolledToAfterSomeHaveGone() {
        tiles.visible = true
        records.clear()
        for (let i = 0; i < 60; ++i)
            records.append({ name: "tile " + i })
        root.named("tile 0")
        records.remove(0, 5)
        tryVerify(() => !root.isShown("tile 0"))
        for (const place of [20, 54]) {
            tiles.positionViewAtIndex(place, GridView.Contain)
            root.named("tile " + (place + 5))
            tryVerify(() => {
                for (let i = 0; i < records.count; ++i) {
                    const cell = tiles.itemAtIndex(i)
                    if (cell && !cell.visible)
                        return false
                }
                return true
            })
        }
        tiles.visible = false
    }
    function test_showsNoCellOfTheModelBefore() {
        tiles.visible = true
        records.clear()
        records.append([{ name: "one" }, { name: "two" }, { name: "three" }])
        root.named("three")
        records.remove(0, 1)
        tryVerify(() => !root.isShown("one"))
        tiles.rows = others
        for (const name of ["four", "five"])
            root.named(name)
        tiles.rows = records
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
