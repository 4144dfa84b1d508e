import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// A bill or a stock document while it is edited: header, lines, and for a bill what it comes to.
FocusScope {
    id: root

    required property OpenDocument document
    property bool headerShown: true
    readonly property bool roomy: Window.width / Theme.appScale >= Theme.roomyWidth && height >= 590
    /// In a low window the header has the room for itself while it is open.
    readonly property bool crowded: headerShown && document.headerExpanded && height < header.implicitHeight + footer.implicitHeight + 2 * lines.rowHeight

    /// Whether fewer than five lines are in view below the open header.
    readonly property bool tight: headerShown && document.lineCount > 0 && height - header.openHeight - (document.isBill ? footer.implicitHeight : 0) - Theme.controlHeight < 5 * lines.rowHeight
    property bool _headerGaveWay: false

    /// The lines take the room of the header where they need it, and give it back.
    function makeRoom() {
        if (root.tight && root.document.headerExpanded) {
            lines.focus = true // not in a field that folds away
            root.document.headerExpanded = false
            root._headerGaveWay = true
        } else if (!root.tight && root._headerGaveWay) {
            root.document.headerExpanded = true
            root._headerGaveWay = false
        }
    }

    Component.onCompleted: { // no keys lead anywhere in a table without lines
        if (root.headerShown && root.document.headerExpanded && root.document.lineCount === 0)
            header.focus = true
    }

    onDocumentChanged: lines.focus = true // what is typed next isn't meant for the same field of another bill
    onTightChanged: root.makeRoom()

    BillHeader { id: header; visible: root.headerShown; document: root.document; anchors { left: parent.left; right: parent.right } }
    Rule { id: line; visible: root.headerShown; anchors { top: header.bottom; left: parent.left; right: parent.right } }
    BillLinesTable {
        id: lines

        document: root.document
        roomy: root.roomy
        focus: true
        anchors { top: root.headerShown ? line.bottom : parent.top; bottom: news.top; left: parent.left; right: parent.right }
    }
    Connections {
        target: root.document

        function onLineTouched() { root.makeRoom() }
        function onStateChanged() { if (!root.document.editable && footer.inNotes) lines.focus = true } // they would come back selected, and the next word replace them
    }
    MessageRoom { id: news; anchors { bottom: footer.top; left: parent.left; right: parent.right; leftMargin: 8; rightMargin: 8 } }
    BillFooter { id: footer; visible: root.document.isBill && !root.crowded; height: visible ? implicitHeight : 0; document: root.document; roomy: root.roomy; anchors { bottom: parent.bottom; left: parent.left; right: parent.right } }
}
