import QtQuick
import Talvoro.Ui

/// The shop is being opened. Where that takes its time, as for a large shop of an older version, something moves.
Rectangle {
    color: Theme.spine

    Label { id: words; anchors.centerIn: parent; text: qsTrId("loadingSettings"); font.pixelSize: Theme.textSize; color: Theme.spineInk }
    Spinner { visible: !patience.running; anchors { top: words.bottom; topMargin: 32; horizontalCenter: parent.horizontalCenter } size: 48; color: Theme.spineInk }
    Timer { id: patience; interval: 500; running: true }
}
