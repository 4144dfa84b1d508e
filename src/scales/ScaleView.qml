pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Scales
import Talvoro.Ui

/// The status of a smart scale and what lies on it.
ButtonBase {
    id: root

    required property var scale ///< a record of smart scales
    readonly property ScaleLink link: ScaleLink { scale: root.scale }

    implicitWidth: 512
    implicitHeight: 140
    background: Rectangle { radius: Theme.controlRadius; color: Theme.sunk }
}
