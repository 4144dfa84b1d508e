import QtQuick
import Talvoro.Ui

/// Asks where a backup goes.
DialogFrame {
    id: root

    property string folder
    signal chosen(folder: string)

    iconName: "database"
    title: qsTrId("Select backup folder")
    acceptText: qsTrId("Continue")
    acceptIcon: mirrored ? "arrow-left" : "arrow-right"
    width: Math.max(windowWidth / 2, Math.min(480, windowWidth - 32))
    first: field
    onAccepted: {
        if (field.exists) {
            root.chosen(root.folder)
            root.close()
        } else {
            Messages.showErrorToast(qsTrId("Selected backup path no longer exists. Please choose a new folder"))
        }
    }

    Section {
        wide: true

        FolderField { id: field; focus: true; hint: root.title; folder: root.folder; onChosen: folder => root.folder = folder }
    }
}
