import QtQuick
import Talvoro.Lists

/// A record in a list. A kind with more to show derives from it or fills its `tail`; `model` has all fields.
ListRow {
    id: root

    required property int index
    required property var model
    readonly property RecordFilter rows: ListView.view.model as RecordFilter

    width: ListView.view.width
    text: model.displayText
    warning: model.warning ?? ""
    selected: model.selected === true // a row that waits to be used again has no model
    enabled: model.choosable !== false
    onClicked: {
        ListView.view.currentIndex = root.index // the arrow keys go on from here
        root.rows.choose(root.index)
    }
    onDoubleClicked: root.rows.open(root.index)
    ListView.onPooled: visible = false // else screen readers still find it
    ListView.onReused: visible = true
    ListView.onRemove: visible = false // the view may keep the one that had the focus
}
