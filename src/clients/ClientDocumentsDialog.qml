import QtQuick
import Talvoro.Ui

/// The documents of a client above his list, which may have no room for them beside it.
DialogFrame {
    id: root

    property alias clientId: documents.clientId

    large: true
    acceptOffered: false
    cancelText: qsTrId("close")

    ClientDocuments { id: documents; width: parent?.width ?? 0; height: root.height - 140; onLeaving: root.close() }
}
