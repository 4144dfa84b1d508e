import QtQuick
import Talvoro.Lists

/// One of the `FormRows`: its fields side by side, as many as have room, and the button that removes it.
Item {
    id: root

    required property int index
    property bool removable: true
    property real fieldWidth: 150 ///< at least
    default property alias fields: flow.data
    readonly property SectionFlow rows: parent as SectionFlow
    readonly property RecordEditor editor: flow.editor
    readonly property string path: flow.path ///< of the row's values in the record

    width: rows?.width ?? 0
    implicitHeight: flow.height

    SectionFlow {
        id: flow

        readonly property int fields: Array.from(children).filter(child => child instanceof Section && !(child as Section).wide).length

        anchors { left: parent.left; leftMargin: -6 }
        width: root.width - remove.width + 6
        columns: Math.max(1, Math.min(fields, Math.floor(width / root.fieldWidth)))
        editor: root.rows?.editor ?? null
        path: root.rows?.pathOf(root.index) ?? ""
        titlesInside: true
    }
    IconButton {
        id: remove

        visible: root.removable
        anchors { right: parent.right; top: parent.top; topMargin: 8 }
        icon { name: "trash"; color: Theme.bad }
        text: qsTrId("delete")
        onClicked: root.editor.removeRow(root.rows.path, root.index)
    }
}
