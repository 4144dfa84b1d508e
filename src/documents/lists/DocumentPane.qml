import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui

/// A stored document as it is printed, beside a list.
Item {
    id: root

    property string documentId ///< empty for none

    function show() {
        if (root.visible && root.documentId !== "")
            holder.document = root.documentId
    }

    onDocumentIdChanged: root.show()
    onVisibleChanged: root.show()

    DocumentPreviewHolder { id: holder }
    ProgressDialog { visible: holder.writing; text: qsTrId("Generating PDF...") }
    Connections {
        target: Session.lists.documents

        function onEdited(ids: var) { if (ids.includes(root.documentId)) root.show() }
    }
    Column {
        visible: root.documentId === ""
        anchors.centerIn: parent
        width: parent.width - 48
        spacing: 12

        Icon { anchors.horizontalCenter: parent.horizontalCenter; name: "files"; style: "duotone"; size: 40; color: Theme.soft }
        Label { width: parent.width; horizontalAlignment: Text.AlignHCenter; wrapMode: Text.Wrap; text: qsTrId("Choose a document to see it here"); color: Theme.soft }
    }
    Item {
        visible: root.documentId !== ""
        anchors.fill: parent

        PaperFormatField { id: formats; anchors { left: parent.left; leftMargin: 12; top: parent.top; topMargin: Theme.toolbarHeight - height - 1 } width: 200; formats: holder.formats }
        Row {
            anchors { right: parent.right; rightMargin: 8; verticalCenter: formats.verticalCenter }

            IconButton { once: true; size: Theme.rowHeight; icon.name: "download-simple"; text: qsTrId("save as file"); onClicked: holder.startSaving() }
            IconButton { once: true; size: Theme.rowHeight; icon.name: "paper-plane-tilt"; text: qsTrId("send"); onClicked: holder.startSending() }
            IconButton { once: true; size: Theme.rowHeight; icon.name: "printer"; text: qsTrId("print"); onClicked: holder.startPrinting() }
        }
        PaperView { anchors { fill: parent; topMargin: Theme.toolbarHeight } preview: holder.preview }
    }
}
