import QtQuick

/// A sheet with a title of its own.
Sheet {
    id: root

    property string title
    property string badge
    default property alias body: slot.data

    implicitHeight: slot.y + slot.childrenRect.height + 8

    Heading {
        id: heading

        anchors { left: parent.left; leftMargin: 16; top: parent.top }
        width: Math.min(implicitWidth, parent.width - 32 - (count.visible ? count.width + 8 : 0))
        height: 51
        text: root.title
        font.pixelSize: Theme.textSize
    }
    Badge { id: count; visible: root.badge !== ""; text: root.badge; height: 22; anchors { left: heading.right; leftMargin: 8; verticalCenter: heading.verticalCenter } }
    Rule { anchors { top: heading.bottom; left: parent.left; right: parent.right } }
    Item { id: slot; anchors { top: heading.bottom; topMargin: 1; left: parent.left; right: parent.right; bottom: parent.bottom } }
}
