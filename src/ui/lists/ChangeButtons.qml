import QtQuick
import Talvoro.Lists
import Talvoro.Ui

/// Edits and deletes a record from its own row, as far as the user may.
Row {
    id: root

    required property RecordFilter rows
    required property string recordId
    property bool selected: false ///< the row

    IconButton {
        visible: root.rows?.list.canEdit ?? false
        icon { name: "pencil-simple"; color: root.selected ? Theme.primaryInk : Theme.ink }
        text: qsTrId("edit")
        onClicked: Forms.open(root.rows.list, root.recordId)
    }
    IconButton {
        visible: root.rows?.list.canDelete ?? false
        icon { name: "trash"; color: root.selected ? Theme.primaryInk : Theme.bad }
        text: qsTrId("delete")
        onClicked: root.rows.list.planRemoval([root.recordId])
    }
}
