import QtQuick

/// The bookkeeper's mark under a sum; here it stands under the total and under what is current.
Item {
    id: root

    property color color: Theme.ink

    implicitHeight: 5

    Rectangle { width: parent.width; height: 2; color: root.color }
    Rectangle { width: parent.width; height: 1; y: 4; color: root.color }
}
