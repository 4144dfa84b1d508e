import QtQuick
import Talvoro.Ui

/// An amount of an item with its name before it.
Row {
    id: root

    property string label
    property real room: Infinity ///< what the label doesn't find beside the amount, it gives up
    property alias amount: amount.amount
    property alias discount: amount.discount
    property alias selected: amount.selected

    spacing: 6

    Label { id: name; visible: width > 24; width: Math.min(implicitWidth, Math.max(0, root.room - root.spacing - amount.width)); anchors.verticalCenter: parent.verticalCenter; text: root.label; font.pixelSize: Theme.hintSize; color: root.selected ? Theme.primaryInk : Theme.soft }
    AmountView { id: amount; anchors.verticalCenter: parent.verticalCenter; inOneRow: rowWidth <= root.room; decimals: 3; font: Qt.font({ family: Theme.fontFamily, pixelSize: Theme.textSize, weight: Font.Bold }) }
}
