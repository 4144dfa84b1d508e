import QtQuick

/// An action of a list page: the icon above its word.
ButtonBase {
    id: root

    implicitWidth: Math.max(72, Math.min(128, Math.round(Window.width / Theme.appScale * 0.12))) // leaves room for the page's title
    implicitHeight: Theme.toolbarHeight
    icon.color: Theme.primary

    background: Item {
        HoverFace { control: root; anchors.fill: parent; anchors.margins: 4; radius: Theme.controlRadius }
        FocusRing { control: root; gap: -6; radius: Theme.controlRadius + 2 }
    }
    contentItem: Item {
        Column {
            anchors.centerIn: parent
            width: parent.width - 8
            spacing: 3

            Icon { size: 22; name: root.icon.name; color: root.enabled ? root.icon.color : Theme.soft; anchors.horizontalCenter: parent.horizontalCenter }
            Label {
                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                text: root.text
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: Theme.hintSize
                color: root.enabled ? Theme.ink : Theme.soft
                Accessible.ignored: true
            }
        }
    }
}
