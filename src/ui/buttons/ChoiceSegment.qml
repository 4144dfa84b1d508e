import QtQuick

/// One of the names that stand side by side in a control, of which one holds.
Rectangle {
    id: root

    property string text
    property bool chosen
    property color tone: Theme.primary
    property string mark: "check"
    property string icon ///< stands above the name, in place of the mark

    radius: Theme.controlRadius
    color: !enabled ? Theme.sunk : chosen ? Qt.tint(Theme.sheet, Qt.alpha(tone, 0.08)) : Theme.sheet
    border { width: 1; color: chosen && enabled ? tone : Theme.rule }
    z: chosen ? 1 : 0

    Grid {
        anchors.centerIn: parent
        columns: root.icon === "" ? 2 : 1
        spacing: root.icon === "" ? 8 : 4
        horizontalItemAlignment: Grid.AlignHCenter
        verticalItemAlignment: Grid.AlignVCenter

        Icon { visible: root.chosen || root.icon !== ""; name: root.icon || root.mark; style: root.icon === "" ? "bold" : "regular"; size: 18; color: root.chosen && root.enabled ? root.tone : Theme.soft }
        Label {
            width: Math.min(implicitWidth, root.width - (root.icon !== "" ? 8 : root.chosen ? 42 : 16))
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            maximumLineCount: root.icon === "" ? 2 : 3
            text: root.text
            font { pixelSize: root.icon === "" ? Theme.textSize : Theme.hintSize; weight: root.chosen ? Font.Bold : Font.Normal }
            color: root.chosen && root.enabled ? root.tone : Theme.soft
            Accessible.ignored: true
        }
    }
}
