import QtQuick
import QtQuick.Templates as T
import Talvoro.App
import Talvoro.Ui

/// Shows how far the backup is that is made before the program ends.
Popup {
    parent: T.Overlay.overlay
    anchors.centerIn: parent
    width: Math.min(440, windowWidth - 32)
    modal: true
    closePolicy: T.Popup.NoAutoClose
    visible: true

    contentItem: Column {
        spacing: 16
        topPadding: 28
        bottomPadding: 28

        Label { anchors.horizontalCenter: parent.horizontalCenter; text: qsTrId("saving a backup"); font { pixelSize: Theme.titleSize; weight: Font.Bold } }
        Rectangle {
            anchors { left: parent.left; right: parent.right; margins: 24 }
            height: 6
            radius: 3
            color: Theme.rule
            Accessible.role: Accessible.ProgressBar
            Accessible.name: ClosingHolder.progress + " %"

            Rectangle { anchors.left: parent.left; width: parent.width * ClosingHolder.progress / 100; height: parent.height; radius: parent.radius; color: Theme.primary }
        }
    }
}
