import QtQuick
import Talvoro.Lists

/// A record in a grid. A kind with more to show derives from it or fills its `marks`; `model` has all fields.
GridCell {
    id: root

    required property int index
    required property var model
    readonly property GridView grid: GridView.view as GridView
    readonly property RecordFilter rows: grid?.model as RecordFilter

    width: grid.cellWidth
    height: grid.cellHeight
    topInset: 6
    bottomInset: 6
    leftInset: 6
    rightInset: 6
    padding: 6
    text: model.displayText
    warning: model.warning ?? ""
    selected: model.selected === true // a row that waits to be used again has no model
    enabled: model.choosable !== false
    onClicked: {
        root.grid.currentIndex = root.index // the arrow keys go on from here
        root.rows.choose(root.index)
    }
    onDoubleClicked: root.rows.open(root.index)
    GridView.onPooled: visible = false // else screen readers still find it
    GridView.onReused: visible = true
    GridView.onRemove: visible = false // the view may keep the one that had the focus
}
