import QtQuick

/// One of the names that stand side by side in a control, of which one holds.
Rectangle {
    id: root

    property string text
    property bool chosen
    property color tone: Theme.primary
    property string mark: "check"

    radius: Theme.controlRadius
    color: !enabled ? Theme.sunk : chosen ? Qt.tint(Theme.sheet, Qt.alpha(tone, 0.08)) : Theme.sheet
    border { width: 1; color: chosen && enabled ? tone : Theme.rule }
    z: chosen ? 1 : 0

    Row {
        anchors.centerIn: parent
        spacing: 8

        Icon { visible: root.chosen; name: root.mark; style: "bold"; size: 18; color: root.enabled ? root.tone : Theme.soft; anchors.verticalCenter: parent.verticalCenter }
        Label {
            width: Math.min(implicitWidth, root.width - 16 - (root.chosen ? 26 : 0))
            text: root.text
            font { pixelSize: Theme.textSize; weight: root.chosen ? Font.Bold : Font.Normal }
            color: root.chosen && root.enabled ? root.tone : Theme.soft
            anchors.verticalCenter: parent.verticalCenter
            Accessible.ignored: true
        }
    }
}
