import QtQuick
import QtQuick.Templates as T

/// Shows where in a long list or form one is.
T.ScrollBar {
    id: root

    property color color: Theme.soft
    readonly property Flickable view: parent as Flickable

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

    // In Qt 6.4 the view takes the right click on a control in it for a press that never ends, and the wheel hardly moves it any more.
    PointHandler { id: rightClick; parent: root.view?.contentItem ?? null; acceptedButtons: Qt.RightButton }
    Binding { target: root.view; property: "interactive"; value: false; when: rightClick.active }
}
