import QtQuick
import Talvoro.Ui

/// The volume of a sound in a form. A change is heard at once.
FormField {
    id: root

    required property string name
    required property int cue

    readonly property real volume: value ?? 1
    property real lastVolume: 1 ///< what it goes back to when it is no longer muted

    function choose(volume: real) {
        root.edit(volume)
        if (volume > 0) {
            root.lastVolume = volume
            SoundCues.play(root.cue, volume)
        }
    }
    function toggleMute() {
        if (root.volume > 0) {
            root.lastVolume = root.volume
            root.edit(0)
        } else {
            root.choose(root.lastVolume)
        }
    }

    wide: true
    maximumWidth: 600

    Item {
        width: parent.width
        height: Theme.rowHeight

        Label { id: label; anchors { left: parent.left; verticalCenter: parent.verticalCenter } width: 200; text: root.name; wrapMode: Text.Wrap; font.pixelSize: Theme.textSize; Accessible.ignored: true }
        IconButton {
            id: mute

            anchors { left: label.right; verticalCenter: parent.verticalCenter }
            icon.name: root.volume > 0 ? "speaker-high" : "speaker-slash"
            text: root.volume > 0 ? qsTrId("Mute") : qsTrId("Unmute")
            onClicked: root.toggleMute()
        }
        Slider {
            anchors { left: mute.right; leftMargin: 8; right: parent.right }
            name: root.name
            stepSize: 0.2
            snapMode: Slider.SnapAlways
            value: root.volume
            valueText: Math.round(100 * root.volume) + "%"
            onMoved: root.choose(Math.round(10 * value) / 10)
        }
    }
}
