import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// A bill or a stock document while it is edited: header, lines, and for a bill what it comes to.
FocusScope {
    id: root

    required property OpenDocument document
    property bool headerShown: true
    readonly property bool roomy: Window.width / Theme.appScale >= 1300

    BillHeader { id: header; visible: root.headerShown; document: root.document; anchors { left: parent.left; right: parent.right } }
    Rule { id: line; visible: root.headerShown; anchors { top: header.bottom; left: parent.left; right: parent.right } }
    BillLinesTable {
        id: lines

        document: root.document
        roomy: root.roomy
        focus: true
        anchors { top: root.headerShown ? line.bottom : parent.top; bottom: footer.top; left: parent.left; right: parent.right }
    }
    Connections {
        target: root.document

        /// In a low window the lines take the room of the header as soon as there are any.
        function onLineTouched() {
            if (root.headerShown && lines.view.height < 4 * lines.rowHeight)
                root.document.headerExpanded = false
        }
    }
    BillFooter { id: footer; visible: root.document.isBill; height: visible ? implicitHeight : 0; document: root.document; roomy: root.roomy; anchors { bottom: parent.bottom; left: parent.left; right: parent.right } }
}
