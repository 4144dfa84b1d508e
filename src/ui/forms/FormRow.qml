import QtQuick
import Talvoro.Lists

/// One of the `FormRows`: its fields side by side, as many as have room, and the button that removes it.
Item {
    id: root

    required property int index
    property bool removable: true
    property real fieldWidth: 150 ///< at least
    property alias lead: lead.data       ///< before the fields
    property alias buttons: buttons.data ///< before the one that removes the row
    default property alias fields: flow.data
    readonly property SectionFlow rows: parent as SectionFlow
    readonly property RecordEditor editor: flow.editor
    readonly property string path: flow.path ///< of the row's values in the record

    function remove() { root.editor.removeRow(root.rows.path, root.index) }
    function focusFirst() { root.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason) }

    width: rows?.width ?? 0
    implicitHeight: flow.height

    Row { id: lead; anchors.left: parent.left; y: 8 }
    SectionFlow {
        id: flow

        readonly property int fields: Array.from(children).filter(child => child instanceof Section && !(child as Section).wide).length

        anchors { left: lead.right; leftMargin: lead.width > 0 ? 0 : -6 }
        width: root.width - lead.width - tail.width + (lead.width > 0 ? 0 : 6)
        columns: Math.max(1, Math.min(fields, Math.floor(width / root.fieldWidth)))
        editor: root.rows?.editor ?? null
        path: root.rows?.pathOf(root.index) ?? ""
        titlesInside: true
    }
    Row {
        id: tail

        anchors { right: parent.right; top: parent.top; topMargin: 8 }

        Row { id: buttons }
        IconButton { visible: root.removable; icon { name: "trash"; color: Theme.bad } text: qsTrId("delete"); onClicked: root.remove() }
    }
}
