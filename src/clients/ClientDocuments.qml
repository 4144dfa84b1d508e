import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// The documents of a client.
Item {
    id: root

    property string clientId ///< empty for none

    SomeDocuments { visible: root.clientId !== ""; anchors.fill: parent; where: ({ clients: [root.clientId] }) }
    Label {
        visible: root.clientId === ""
        anchors.centerIn: parent
        width: parent.width - 48
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        text: qsTrId("Please select a client to view documents")
        font.pixelSize: Theme.textSize
        color: Theme.soft
    }
}
