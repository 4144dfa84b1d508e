import QtQuick
import Talvoro.Ui

/// Stands in place of pages that are too many to look at here.
Item {
    id: root

    property bool busy: false
    property bool openOffered: true
    property string error ///< why it could not be opened
    signal openClicked()
    signal cancelled()

    component Sentence: Paragraph { width: parent.width; horizontalAlignment: Text.AlignHCenter }

    Column {
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 560)
        spacing: 16

        Icon { anchors.horizontalCenter: parent.horizontalCenter; name: "warning"; style: "duotone"; size: 40; color: Theme.warn }
        Sentence { text: qsTrId("Too Large Data"); font.weight: Font.Bold; Accessible.role: Accessible.Heading }
        Sentence { text: qsTrId("The data is too large to display directly in the system") }
        Sentence { visible: root.openOffered; text: qsTrId("Do you want to download a PDF file instead?") }
        Problem { visible: text !== ""; width: parent.width; text: root.error }
        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 16

            Button { width: 272; implicitHeight: Theme.rowHeight; visible: root.openOffered; kind: Button.Main; focus: true; text: qsTrId("Open in external PDF viewer"); icon.name: "download-simple"; busy: root.busy; onClicked: root.openClicked() }
            Button { width: 272; implicitHeight: Theme.rowHeight; text: qsTrId("cancel"); icon.name: "x"; onClicked: root.cancelled() }
        }
    }
}
