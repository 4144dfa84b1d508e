pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Items in rows and columns. The columns of costs, prices and stock are there for those who may see these.
RecordTable {
    id: root

    property bool infoOffered: false
    signal infoClicked(id: string)

    component Flag: TableColumn {
        id: flag

        width: 104
        centred: true
        choice: title
        cell: Component {
            TableCell {
                id: cell

                Label {
                    anchors.centerIn: parent
                    text: cell.value === true ? qsTrId("yes") : qsTrId("no")
                    font: cell.font
                    color: cell.selected || cell.record?.isActive === false || cell.record?.deletedAt ? cell.color : cell.value === true ? Theme.good : Theme.bad
                }
            }
        }
    }

    minimumWidth: 480 + columnsWhere(column => column.shown && !hiddenColumns.includes(column.key)).reduce((width, column) => width + column.width, 0)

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
    TableColumn { key: "name"; title: qsTrId("name"); share: 2 }
    TableColumn { key: "groupTitle"; title: qsTrId("group"); choice: title }
    FigureColumn { key: "costPrice"; title: qsTrId("cost price"); width: 128; shown: Session.rights.canShowCostPrices; choice: title }
    TableColumn {
        key: "price"
        title: qsTrId("price")
        width: 152
        centred: true
        shown: Session.rights.canShowSalePrices
        cell: Component {
            TableCell {
                id: price

                AmountView { anchors.centerIn: parent; amount: price.value ?? 0; discount: price.record?.discount ?? null; decimals: 3; selected: price.selected; color: price.color; font: price.font }
            }
        }
    }
    TableColumn {
        key: "stock"
        title: qsTrId("amount")
        width: 112
        centred: true
        shown: Session.rights.canShowQuantities
        choice: qsTrId("show amount")
        cell: Component {
            TableCell {
                id: stock

                readonly property bool service: record?.isService === true

                Label {
                    anchors.centerIn: parent
                    text: stock.service ? qsTrId("service") : stock.value === undefined ? "" : Numbers.formatNumberTrimmed(stock.value)
                    font { pixelSize: Theme.controlSize; weight: Font.Bold }
                    color: stock.selected ? Theme.primaryInk : stock.service ? Theme.soft : stock.value > 0 ? Theme.good : Theme.bad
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
