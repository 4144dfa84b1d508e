import QtQuick
import Talvoro.Ui

/// An amount of an item with its name before it.
Row {
    id: root

    property string label
    property real room: Infinity ///< without enough of it for both, the amount stands alone
    property alias amount: amount.amount
    property alias discount: amount.discount
    property alias selected: amount.selected

    spacing: 6

    Label { visible: implicitWidth + root.spacing + amount.width <= root.room; anchors.verticalCenter: parent.verticalCenter; text: root.label; font.pixelSize: Theme.hintSize; color: root.selected ? Theme.primaryInk : Theme.soft }
    AmountView { id: amount; anchors.verticalCenter: parent.verticalCenter; inOneRow: rowWidth <= root.room; decimals: 3; font: Qt.font({ family: Theme.fontFamily, pixelSize: Theme.textSize, weight: Font.Bold }) }
}
