import QtQuick

/// How far something is.
Rectangle {
    id: root

    property int percent

    implicitHeight: 6
    radius: 3
    color: Theme.rule
    Accessible.role: Accessible.ProgressBar
    Accessible.name: percent + " %"

    Rectangle { anchors.left: parent.left; width: parent.width * root.percent / 100; height: parent.height; radius: parent.radius; color: Theme.primary }
}
