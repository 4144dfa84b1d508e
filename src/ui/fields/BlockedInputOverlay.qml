import QtQuick

/// Greys out what lies in it while it is `blocked`, and keeps the mouse and the keyboard from it.
Item {
    id: root

    property bool blocked: false
    property real radius: Theme.controlRadius
    default property alias child: slot.data

    implicitWidth: slot.childrenRect.width
    implicitHeight: slot.childrenRect.height

    Item { id: slot; anchors.fill: parent; enabled: !root.blocked }
    Rectangle { visible: root.blocked; anchors.fill: parent; radius: root.radius; color: "#80808080" }
}
