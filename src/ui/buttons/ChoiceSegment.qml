import QtQuick

/// One of the names that stand side by side in a control, of which one holds.
Rectangle {
    id: root

    property string text
    property bool chosen
    property color tone: Theme.primary
    property string icon ///< stands above the name, in place of the tick
    readonly property bool stacked: icon !== ""

    radius: Theme.controlRadius
    color: !enabled ? Theme.sunk : chosen ? Qt.tint(Theme.sheet, Qt.alpha(tone, 0.08)) : Theme.sheet
    border { width: 1; color: chosen && enabled ? tone : Theme.rule }
    z: chosen ? 1 : 0

    Icon {
        visible: root.chosen || root.stacked
        anchors { horizontalCenter: title.horizontalCenter; horizontalCenterOffset: root.stacked ? 0 : -title.contentWidth / 2 - 17; verticalCenter: parent.verticalCenter; verticalCenterOffset: root.stacked ? -title.height / 2 - 2 : 0 }
        name: root.icon || "check"
        style: root.stacked ? "regular" : "bold"
        size: 18
        color: title.color
    }
    Label {
        id: title

        anchors { centerIn: parent; horizontalCenterOffset: root.chosen && !root.stacked ? 13 : 0; verticalCenterOffset: root.stacked ? 11 : 0 }
        width: root.width - (root.stacked ? 8 : root.chosen ? 42 : 16)
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        maximumLineCount: root.stacked ? 3 : 2
        text: root.text
        font { pixelSize: root.stacked ? Theme.hintSize : Theme.textSize; weight: root.chosen ? Font.Bold : Font.Normal }
        color: root.chosen && root.enabled ? root.tone : Theme.soft
        Accessible.ignored: true
    }
}
