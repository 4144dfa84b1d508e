import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A message in full, to read, copy or send.
Dialog {
    id: root

    property string message
    property string extra
    readonly property string wholeText: message + "\n" + extra

    width: windowWidth / 2
    height: Math.min(windowHeight / 2, implicitHeight)
    // It may come by itself while somebody types or clicks: neither Enter nor a press beside it sends it away unread.
    closePolicy: T.Popup.CloseOnEscape
    first: text

    contentItem: FocusScope {
        implicitHeight: text.height + 48 + 1 + 8 + buttons.height + 8
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.message

        ScrollArea {
            anchors { top: parent.top; left: parent.left; right: parent.right; bottom: line.top }
            contentHeight: text.height + 48
            name: root.message

            Column {
                id: text

                anchors { left: parent.left; right: parent.right; top: parent.top; margins: 24 }
                spacing: 12

                Paragraph { width: parent.width; text: root.message; font.weight: Font.Bold }
                Paragraph { visible: text !== ""; width: parent.width; text: root.extra; color: Theme.soft; font.pixelSize: Theme.controlSize }
            }
        }
        Rule { id: line; anchors { bottom: buttons.top; bottomMargin: 8; left: parent.left; right: parent.right } }
        Item {
            id: buttons

            anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 8 }
            height: Theme.controlHeight

            Row {
                anchors.left: parent.left
                spacing: 8

                Button {
                    kind: Button.Quiet
                    icon.name: "cloud-arrow-up"
                    text: qsTrId("send")
                    onClicked: Qt.openUrlExternally("mailto:?body=" + encodeURIComponent(root.wholeText))
                }
                Button {
                    kind: Button.Quiet
                    icon.name: "copy"
                    text: qsTrId("copy")
                    onClicked: Messages.copy(root.wholeText)
                }
            }
            Button { anchors.right: parent.right; kind: Button.Quiet; text: qsTrId("close"); textColor: Theme.bad; onClicked: root.close() }
        }
    }
}
