import QtQuick

/// A record in a grid. A kind with more to show derives from it or fills its `marks`; `model` has all fields.
GridCell {
    required property int index
    required property var model
    readonly property GridView grid: GridView.view as GridView

    position: index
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
}
