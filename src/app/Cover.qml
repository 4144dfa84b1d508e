import QtQuick
import Talvoro.Ui

/// The account book while it is closed: what is seen as long as nobody is signed in. The content stands under each other on a
/// white label, which scrolls in a low window; its buttons stay in view.
Rectangle {
    id: root

    property real contentWidth: 256
    default property alias content: column.data
    property alias buttons: buttonRow.data

    readonly property bool hasButtons: buttonRow.children.length > 0

    color: Theme.spine

    Rectangle { id: back; anchors { left: parent.left; top: parent.top; bottom: parent.bottom } width: 56; color: Qt.alpha("black", 0.25) }
    Rectangle { anchors { left: back.right; top: parent.top; bottom: parent.bottom } width: 1; color: Qt.alpha("white", 0.12) }
    Rectangle { anchors { fill: parent; margins: 24; leftMargin: 80 } color: "transparent"; border { width: 2; color: Qt.alpha("white", 0.1) } radius: 4 }
    Rectangle { anchors { fill: parent; margins: 29; leftMargin: 85 } color: "transparent"; border { width: 1; color: Qt.alpha("white", 0.07) } radius: 2 }

    Sheet {
        anchors.centerIn: parent
        width: Math.min(root.contentWidth + 96, root.width - 32)
        height: Math.min(column.height + 80 + foot.height, root.height - 32)

        ScrollArea {
            anchors { top: parent.top; topMargin: 8; bottom: foot.top; bottomMargin: 8; left: parent.left; right: parent.right }
            contentHeight: column.height + 64

            Column {
                id: column

                anchors { top: parent.top; topMargin: 32; horizontalCenter: parent.horizontalCenter }
                width: Math.min(root.contentWidth, parent.width - 32)
            }
        }
        Rule { visible: root.hasButtons; anchors { left: parent.left; right: parent.right; bottom: foot.top } }
        Item {
            id: foot

            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: root.hasButtons ? 72 : 0

            Row { id: buttonRow; anchors { right: parent.right; rightMargin: (parent.width - column.width) / 2; verticalCenter: parent.verticalCenter } spacing: 12 }
        }
    }
}
