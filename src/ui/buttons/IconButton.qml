pragma ComponentBehavior: Bound

import QtQuick

/// A button that is only an icon. Its `text` is its name: shown beside the pointer, spoken by a screen reader.
ButtonBase {
    id: root

    property int size: Theme.controlHeight
    property string iconStyle: "regular"
    property color fill: "transparent"
    property bool once: false ///< on a double click, too; else each click counts, as on a "+"
    property bool _tipWanted: false

    implicitWidth: size
    implicitHeight: size
    icon.width: 20
    onHoveredChanged: root._tipWanted = root.hovered
    onPressed: root._tipWanted = false
    onDoubleClicked: if (!root.once) root.clicked()

    background: Rectangle {
        radius: Theme.controlRadius
        color: root.fill

        HoverFace { control: root; anchors.fill: parent; radius: parent.radius }
        FocusRing { control: root; gap: -2; border.color: Qt.colorEqual(root.icon.color, Theme.primaryInk) ? Theme.primaryInk : Theme.primary } // it may stand on a selected row
    }
    contentItem: Item {
        Icon { anchors.centerIn: parent; name: root.icon.name; style: root.iconStyle; size: root.icon.width; color: root.enabled ? root.icon.color : Theme.soft }
    }

    Instantiator {
        active: root._tipWanted && root.text !== ""
        delegate: ToolTip { parent: root; text: root.text; visible: true }
    }
}
