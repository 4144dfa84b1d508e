pragma ComponentBehavior: Bound

import QtQuick

/// A column of a `RecordTable`. It shows the field `key` as text, or the cells that stand in it:
///
///     TableColumn { key: "name"; title: qsTrId("name"); share: 2.5 }
///     TableColumn { title: qsTrId("actions"); width: 96; TableCell { id: cell; IconButton { onClicked: page.edit(cell.record) } } }
QtObject {
    id: root

    property string key
    property string title
    property real share: 1       ///< of the width that columns with a `width` of their own leave
    property real width: 0
    property bool centred: false ///< the title and the text
    property bool shown: true    ///< when the user may see it at all
    property string choice: ""   ///< what the user is asked who may hide it; empty for one that always stays

    function textOf(value: var): string { return value ?? "" } ///< how a value is written; a column may have its own

    default property Component cell: Component {
        TableCell {
            id: cell

            Label {
                anchors { fill: parent; leftMargin: 8; rightMargin: 8 }
                text: root?.textOf(cell.value) ?? "" // the column may end before its cells
                font: cell.font
                color: cell.color
                horizontalAlignment: root.centred ? Text.AlignHCenter : Text.AlignLeft
                wrapMode: Text.Wrap
                maximumLineCount: 2
            }
        }
    }
}
