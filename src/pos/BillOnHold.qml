import QtQuick
import Talvoro.Ui

/// Lies over a bill that came up by itself, until somebody turns to it with a click.
ButtonBase {
    id: root

    text: qsTrId("on hold")
    focusPolicy: Qt.TabFocus
    Accessible.description: hint.text

    background: Rectangle { radius: Theme.cardRadius; color: Qt.alpha(Theme.sheet, 0.5) }
    contentItem: Item {
        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            y: Math.max(0, (parent.height - height) / 2 - (Theme.messageRoom?.height ?? 0)) // above what is said and asked in the middle of the bill
            width: Math.min(parent.width - 32, 440)
            height: words.height + 40
            radius: Theme.controlRadius
            color: Theme.tint
            border { width: 1; color: Theme.primary }

            HoverFace { control: root; anchors.fill: parent; radius: parent.radius }
            FocusRing { control: root }
            Icon { id: icon; anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter } name: "hand-tap"; size: 32; color: Theme.primary }
            Column {
                id: words

                anchors { left: icon.right; leftMargin: 16; right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
                spacing: 4

                Label { width: parent.width; text: root.text; font { pixelSize: Theme.titleSize; weight: Font.Bold } Accessible.ignored: true }
                Label { id: hint; width: parent.width; text: qsTrId("click to go on with the bill"); wrapMode: Text.Wrap; Accessible.ignored: true }
            }
        }
    }
}
