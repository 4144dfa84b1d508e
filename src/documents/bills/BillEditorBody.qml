import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// A bill or a stock document while it is edited: header, lines, and for a bill what it comes to.
FocusScope {
    id: root

    required property OpenDocument document
    property bool headerShown: true
    readonly property bool roomy: Window.width / Theme.appScale >= 1300 && height >= 590
    /// In a low window the header has the room for itself while it is open.
    readonly property bool crowded: headerShown && document.headerExpanded && height < header.implicitHeight + footer.implicitHeight + 2 * lines.rowHeight

    /// The lines take the room of the header as soon as there are any, unless five of them are in view.
    function makeRoom() {
        const room = root.height - header.implicitHeight - (root.document.isBill ? footer.implicitHeight : 0) - Theme.controlHeight
        if (root.headerShown && root.document.lineCount > 0 && room < 5 * lines.rowHeight) {
            lines.focus = true // not in a field that folds away
            root.document.headerExpanded = false
        }
    }

    Component.onCompleted: { // no keys lead anywhere in a table without lines
        if (root.headerShown && root.document.headerExpanded && root.document.lineCount === 0)
            header.focus = true
    }

    onHeightChanged: root.makeRoom()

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

        function onLineTouched() { root.makeRoom() }
    }
    BillFooter { id: footer; visible: root.document.isBill && !root.crowded; height: visible ? implicitHeight : 0; document: root.document; roomy: root.roomy; anchors { bottom: parent.bottom; left: parent.left; right: parent.right } }
}
