import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The documents of a client. One that is opened here is edited on the documents page.
Item {
    id: root

    property string clientId ///< empty for none
    signal leaving()

    DocumentsView { visible: root.clientId !== ""; anchors.fill: parent; where: ({ clients: [root.clientId] }) }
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
    Connections {
        target: Session.lists.documents.opened
        enabled: root.visible

        function onCurrentChanged() {
            if (Session.lists.documents.opened.current && Navigation.open("documents"))
                root.leaving()
        }
    }
}
