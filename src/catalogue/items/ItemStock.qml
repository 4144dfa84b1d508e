import QtQuick
import Talvoro.Ui

/// How much of an item is left; nothing while that isn't known.
Row {
    id: root

    property var stock
    property string unit
    property bool selected: false

    readonly property color tone: selected ? Theme.primaryInk : stock > 0 ? Theme.good : Theme.bad

    opacity: stock === undefined ? 0 : 1
    spacing: 5

    Label { text: qsTrId("quantity") + ":"; font.pixelSize: Theme.hintSize; color: root.selected ? Theme.primaryInk : Theme.soft }
    Label { text: Numbers.formatNumberTrimmed(root.stock ?? 0); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.tone }
    Label { visible: text !== ""; text: qsTrId(root.unit); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.tone }
}
