import QtQuick
import Talvoro.Ui

/// The shop is being opened.
Rectangle {
    color: Theme.spine

    Label { anchors.centerIn: parent; text: qsTrId("loadingSettings"); font.pixelSize: Theme.textSize; color: Theme.spineInk }
}
