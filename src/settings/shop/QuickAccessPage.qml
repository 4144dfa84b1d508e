pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Settings
import Talvoro.Session
import Talvoro.Ui

/// Which sections a user has in the side menu.
SavePage {
    title: qsTrId("Quick Access Section")
    saveEnabled: holder.changed
    saving: holder.saving
    onSaveClicked: holder.save()

    QuickAccessHolder { id: holder }

    ScrollArea {
        anchors.fill: parent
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
}
