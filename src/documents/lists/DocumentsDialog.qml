import QtQuick
import Talvoro.Ui

/// Some documents of the shop above a page that has no room for them.
DialogFrame {
    id: root

    property alias where: documents.where ///< the values of a `DocumentFilter`

    large: true
    acceptOffered: false
    cancelText: qsTrId("close")

    SomeDocuments { id: documents; width: parent?.width ?? 0; height: root.height - 164; onLeaving: root.close() }
}
