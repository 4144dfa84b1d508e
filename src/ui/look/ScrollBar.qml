import QtQuick
import QtQuick.Templates as T

/// Shows where in a long list or form one is.
T.ScrollBar {
    id: root

    property color color: Theme.soft

    implicitWidth: 12
    implicitHeight: 12
    padding: 3
    minimumSize: 0.05
    visible: size < 1
    Accessible.ignored: true

    contentItem: Rectangle {
        radius: Math.min(width, height) / 2
        color: root.color
        opacity: root.pressed ? 0.9 : root.hovered ? 0.7 : 0.4

        Behavior on opacity { NumberAnimation { duration: Theme.quick } }
    }
}
