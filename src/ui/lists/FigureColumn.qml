pragma ComponentBehavior: Bound

import QtQuick

/// A column of numbers that stand on their decimal points.
TableColumn {
    id: root

    property int places: 6   ///< digits before the point that there is room for
    property int decimals: 3 ///< and behind it

    centred: true
    cell: Component {
        TableCell {
            id: cell

            Figure {
                visible: cell.value !== undefined && cell.value !== null
                anchors.centerIn: parent
                value: cell.value ?? 0
                places: root.places
                decimals: root.decimals
                font: cell.font
                color: cell.color
            }
        }
    }
}
