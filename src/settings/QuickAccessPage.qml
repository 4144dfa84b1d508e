pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Settings
import Talvoro.Session
import Talvoro.Ui

/// Which sections a user has in the side menu.
Page {
    id: root

    title: qsTrId("Quick Access Section")

    QuickAccessHolder { id: holder }

    ScrollArea {
        anchors { top: parent.top; bottom: line.top; left: parent.left; right: parent.right }
        contentHeight: column.height + 32

        Column {
            id: column

            anchors { left: parent.left; right: parent.right; top: parent.top; margins: 16 }
            spacing: 35

            Label { width: parent.width; wrapMode: Text.Wrap; text: qsTrId("Select the sections you want to display in the main menu"); font { pixelSize: Theme.textSize; weight: Font.Bold } }
            Flow {
                id: tiles

                readonly property int columns: Math.ceil((width + spacing) / (300 + spacing))

                width: parent.width
                spacing: 20

                Repeater {
                    model: Navigation.quickAccess

                    QuickAccessTile {
                        required property var modelData

                        width: Math.floor((tiles.width - (tiles.columns - 1) * tiles.spacing) / tiles.columns)
                        text: modelData.text
                        checked: holder.chosen.includes(modelData.key)
                        onToggled: holder.toggle(modelData.key)
                    }
                }
            }
        }
    }
    Rule { id: line; anchors { left: parent.left; right: parent.right; bottom: foot.top } }
    Item {
        id: foot

        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        height: save.height + 16

        Button {
            id: save

            anchors { right: parent.right; rightMargin: 20; verticalCenter: parent.verticalCenter }
            kind: Button.Pay
            icon.name: "check"
            text: qsTrId("save")
            enabled: holder.changed
            busy: holder.saving
            onClicked: holder.save()
        }
    }
}
