import QtQuick
import Talvoro.Ui

/// What came and what went.
TableColumn {
    key: "change"
    width: 110
    centred: true

    TableCell {
        id: cell

        Figure { anchors.centerIn: parent; value: cell.value ?? 0; places: 5; decimals: 3; color: cell.value > 0 ? Theme.good : Theme.bad; font { family: Theme.fontFamily; pixelSize: Theme.controlSize; weight: Font.Bold } }
    }
}
