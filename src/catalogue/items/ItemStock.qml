import QtQuick
import Talvoro.Ui

/// How much of an item is left; nothing while that isn't known.
Row {
    id: root

    property var stock
    property string unit
    property bool selected: false
    property real room: Infinity ///< without enough of it for all, the amount and the unit stand alone

    readonly property color tone: selected ? Theme.primaryInk : stock > 0 ? Theme.good : Theme.bad

    opacity: stock === undefined ? 0 : 1
    spacing: 5

    Label { visible: implicitWidth + amount.width + unitName.implicitWidth + 2 * root.spacing <= root.room; text: qsTrId("quantity") + ":"; font.pixelSize: Theme.hintSize; color: root.selected ? Theme.primaryInk : Theme.soft }
    Label { id: amount; text: Numbers.formatNumberTrimmed(root.stock ?? 0); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.tone }
    Label { id: unitName; visible: text !== ""; width: Math.min(implicitWidth, root.room - amount.width - root.spacing); text: qsTrId(root.unit); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.tone }
}
