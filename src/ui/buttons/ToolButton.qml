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
        TextMetrics { id: smallest; font { family: Theme.fontFamily; pixelSize: Theme.hintSize } text: root.text }
        Column {
            anchors.centerIn: parent
            width: parent.width - 12 // else two names beside each other read as one
            spacing: name.broken ? 0 : 3

            Icon { size: 22; name: root.icon.name; color: root.enabled ? root.icon.color : Theme.soft; anchors.horizontalCenter: parent.horizontalCenter }
            Label {
                id: name

                readonly property bool broken: smallest.advanceWidth > width ///< too long for one line, however small

                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                text: root.text
                wrapMode: broken ? Text.Wrap : Text.NoWrap
                maximumLineCount: 2
                lineHeight: broken ? 0.9 : 1
                font.pixelSize: broken ? Theme.hintSize : Theme.controlSize
                fontSizeMode: broken ? Text.FixedSize : Text.HorizontalFit
                minimumPixelSize: Theme.hintSize
                color: root.enabled ? Theme.ink : Theme.soft
                Accessible.ignored: true
            }
        }
    }
}
