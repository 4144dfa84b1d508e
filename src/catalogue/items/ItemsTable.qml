pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Items in rows and columns. The columns of costs, prices and stock are there for those who may see these.
RecordTable {
    id: root

    property bool infoOffered: false
    property bool atTill: false ///< where customers look on: the sale price stands beside the name, and no cost
    signal infoClicked(id: string)

    readonly property real nameWidth: atTill && width < 480 ? width - inset - 104 : 0 ///< that leaves the price in sight

    component Flag: TableColumn {
        id: flag

        width: 104
        centred: true
        choice: title
        cell: Component {
            TableCell {
                id: cell

                Icon {
                    visible: cell.value === true
                    anchors.centerIn: parent
                    name: "check"
                    color: cell.selected ? cell.color : Theme.soft
                    Accessible.role: Accessible.StaticText
                    Accessible.name: flag.title
                }
            }
        }
    }

    component Price: TableColumn {
        key: "price"
        title: qsTrId("price")
        width: root.nameWidth > 0 ? 104 : 152
        centred: true
        cell: Component {
            TableCell {
                id: price

                ReducedFigure {
                    anchors.centerIn: parent
                    full: price.value ?? 0
                    value: Prices.afterDiscount(full, price.record?.discount ?? null)
                    places: 6
                    font: price.font
                    color: price.color
                    fullColor: price.selected ? price.color : Theme.bad
                }
            }
        }
    }

    minimumWidth: (nameWidth > 0 ? 160 : 480) + columnsWhere(column => column.shown && !hiddenColumns.includes(column.key)).reduce((width, column) => width + column.width, 0)

    TableColumn {
        key: "info"
        width: 56
        shown: root.infoOffered
        cell: Component {
            TableCell {
                id: info

                IconButton { anchors.centerIn: parent; focusPolicy: Qt.NoFocus; icon { name: "info"; color: info.color } text: qsTrId("item info"); onClicked: root.infoClicked(info.record.id) }
            }
        }
    }
    TableColumn { key: "name"; title: qsTrId("name"); share: 2; width: root.nameWidth }
    Price { shown: root.atTill && Session.rights.canShowSalePrices }
    TableColumn { key: "groupTitle"; title: qsTrId("group"); choice: title }
    FigureColumn { key: "costPrice"; title: qsTrId("cost price"); width: 128; shown: !root.atTill && Session.rights.canShowCostPrices; choice: title }
    Price { shown: !root.atTill && Session.rights.canShowSalePrices }
    TableColumn {
        key: "stock"
        title: qsTrId("quantity")
        width: 112
        centred: true
        shown: Session.rights.canShowQuantities
        choice: title
        cell: Component {
            TableCell {
                id: stock

                readonly property bool service: record?.isService === true

                Label { visible: stock.service; anchors.centerIn: parent; text: qsTrId("service"); color: stock.selected ? Theme.primaryInk : Theme.soft }
                Figure {
                    visible: !stock.service && stock.value !== undefined
                    anchors.centerIn: parent
                    value: stock.value ?? 0
                    places: 5
                    decimals: 3
                    font { family: Theme.fontFamily; pixelSize: Theme.controlSize; weight: Font.Bold }
                    color: stock.selected ? Theme.primaryInk : stock.value > 0 ? Theme.good : Theme.bad
                }
            }
        }
    }
    TableColumn { key: "unitName"; title: qsTrId("unit"); width: 96; choice: title; function textOf(value: var): string { return value ? qsTrId(value) : "" } }
    Flag { key: "isService"; title: qsTrId("isService") }
    Flag { key: "isActive"; title: qsTrId("isActive") }
    Flag { key: "isSalable"; title: qsTrId("isSalable") }
    Flag { key: "isPriceFixed"; width: 136; title: qsTrId("isPriceFixed") }
    Flag { key: "isQuantityDividable"; title: qsTrId("isQuantityDividable") }
}
