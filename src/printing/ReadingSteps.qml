pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// What has been done for a report, and what is under way.
Item {
    id: root

    required property var steps ///< texts; the last one is under way
    signal cancelled()

    SequentialAnimation on opacity { // most reading is over before it is noticed
        PropertyAction { value: 0 }
        PauseAnimation { duration: Theme.calm }
        NumberAnimation { to: 1; duration: Theme.calm }
    }
    Column {
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 360)
        spacing: 16

        Repeater {
            model: root.steps
            delegate: Row {
                id: step

                required property int index
                required property string modelData
                readonly property bool current: index === root.steps.length - 1

                anchors.left: parent?.left
                spacing: 12

                Spinner { visible: step.current; size: 24; color: Theme.primary }
                Icon { visible: !step.current; size: 24; name: "check-circle"; color: Theme.good }
                Label { height: 24; text: step.modelData; font.pixelSize: Theme.textSize }
            }
        }
        Button { anchors { left: parent.left; right: parent.right } text: qsTrId("cancel"); icon.name: "x"; implicitHeight: Theme.rowHeight; onClicked: root.cancelled() }
    }
}
