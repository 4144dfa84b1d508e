pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Printing
import Talvoro.Ui

/// Shows a document or report as it is printed, on any paper of the shop, prints it and saves it as a file. C++ opens it:
/// `Printing::preview(document)`.
Dialog {
    id: root

    required property var document

    width: Math.min(1000, windowWidth - 32)
    height: windowHeight - 32

    DocumentPreviewHolder { id: holder; document: root.document; onOpened: root.close() }
    Binding { target: Messages; property: "top"; value: 88; when: root.visible } // below the buttons, on the paper

    ProgressDialog { visible: holder.writing; text: qsTrId("Generating PDF...") }

    contentItem: FocusScope {
        focus: true
        Keys.forwardTo: [paper.keys]
        Accessible.role: Accessible.Dialog
        Accessible.name: holder.title

        Heading {
            anchors { left: parent.left; leftMargin: 24; right: tools.left; rightMargin: 16; top: parent.top }
            height: 64
            text: holder.title
            wrapMode: Text.Wrap
            maximumLineCount: 2
        }
        Row {
            id: tools

            anchors { right: parent.right; rightMargin: 16; top: parent.top; topMargin: (64 - Theme.rowHeight) / 2 }
            spacing: 12

            PaperFormatField { width: 200; formats: holder.formats }
            Button { visible: holder.printed; text: qsTrId("save as file"); icon.name: "download-simple"; busy: holder.busy; implicitHeight: Theme.rowHeight; onClicked: holder.startSaving() }
            Button { visible: holder.printed; text: qsTrId("send"); icon.name: "paper-plane-tilt"; implicitHeight: Theme.rowHeight; onClicked: holder.startSending() }
            Button { visible: holder.printed; kind: holder.tooLarge ? Button.Plain : Button.Main; focus: true; text: qsTrId("print"); icon.name: "printer"; implicitHeight: Theme.rowHeight; onClicked: holder.startPrinting() }
            IconButton { anchors.verticalCenter: parent.verticalCenter; icon.name: "x"; text: qsTrId("close"); onClicked: root.close() }
        }
        PaperView {
            id: paper

            anchors { fill: parent; topMargin: 64 }
            preview: holder.preview
            waiting: holder.steps.length === 0 && !holder.tooLarge && holder.error === ""

            ComponentLoader { anchors.fill: parent; component: holder.tooLarge ? tooLarge : holder.steps.length > 0 ? steps : null }
            Problem { anchors { left: parent.left; right: parent.right; margins: 24; verticalCenter: parent.verticalCenter } text: holder.tooLarge ? "" : holder.error }
        }
    }

    Component {
        id: steps

        ReadingSteps { steps: holder.steps; onCancelled: root.close() }
    }
    Component {
        id: tooLarge

        TooLargeView { busy: holder.busy; openOffered: holder.printed; error: holder.error; onOpenClicked: holder.openOutside(); onCancelled: root.close() }
    }
}
