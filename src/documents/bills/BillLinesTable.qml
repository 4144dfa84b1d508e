pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The lines of an open document, each with buttons to change it. A click marks a line, a double click or Enter opens it.
RecordTable {
    id: root

    required property OpenDocument document
    property bool roomy: true ///< high rows
    readonly property bool wide: width >= 760
    readonly property int buttonWidth: wide ? 44 : width > 540 ? 40 : 36
    readonly property bool showsPrices: document.isBill && (!document.isPurchase || Session.rights.canShowCostPrices)

    rows: root.document.lines
    rowHeight: roomy ? 60 : Theme.rowHeight
    minimumWidth: 500
    onChosen: row => root.document.toggleSelected(row)
    onOpened: row => root.document.editLine(root.document.lineAt(row))

    readonly property Connections _edits: Connections {
        target: root.document

        function onLineTouched(row: int) {
            root.view.forceLayout()
            root.view.currentIndex = row // in view, and where the keys go on
        }
    }

    /// What something comes to; with a discount the full amount stands above it, struck through.
    component Amounts: TableColumn {
        id: amounts

        property string full
        property bool bold: false

        width: root.wide ? 104 : root.width > 540 ? 80 : 70
        centred: true

        cell: Component {
            TableCell {
                id: amount

                ReducedFigure {
                    anchors.centerIn: parent
                    value: amount.value ?? 0
                    full: amount.record?.[amounts?.full] ?? 0
                    font { pixelSize: root.wide ? Theme.textSize : Theme.controlSize; weight: amounts.bold ? Font.Bold : Font.Normal }
                    color: reduced && !amount.selected ? Theme.good : amount.color
                    fullColor: amount.selected ? amount.color : Theme.bad
                }
            }
        }
    }
    component Act: IconButton { size: root.buttonWidth; height: root.rowHeight; enabled: root?.document.editable ?? false; focusPolicy: Qt.NoFocus }

    TableColumn {
        title: "#"
        width: root.wide ? 36 : 28
        shown: Session.settings.numberItemsInReports

        TableCell { id: number; Label { anchors.centerIn: parent; text: number.index + 1; font { pixelSize: Theme.controlSize; weight: Font.Bold } color: number.selected ? number.color : Theme.soft } }
    }
    TableColumn { key: "name"; title: qsTrId("name") }
    TableColumn {
        key: "inventory"
        title: qsTrId("inventory")
        shown: !root.document.isBill
        share: 0.5

        function textOf(value: var): string { return qsTrId(value ?? "") }
    }
    TableColumn {
        key: "quantity"
        title: qsTrId("qty")
        centred: true
        width: (root.wide ? 76 : root.width > 540 ? 60 : 58) * (root.document.isCount ? 2 : 1)

        TableCell {
            id: quantity

            Row {
                anchors.centerIn: parent
                spacing: 8

                Figure { visible: root?.document.isCount === true && quantity.record?.stock !== undefined; value: quantity.record?.stock ?? 0; places: 1; decimals: 3; struck: true; font { pixelSize: Theme.controlSize; weight: Font.Bold } color: quantity.selected ? quantity.color : Theme.bad }
                Figure { value: quantity.value ?? 0; places: 2; decimals: 3; font { pixelSize: Theme.textSize; weight: Font.Bold } color: quantity.color }
            }
        }
    }
    Amounts { key: "netPrice"; full: "price"; title: qsTrId("price"); shown: root.showsPrices }
    Amounts { key: "netSum"; full: "sum"; title: qsTrId("sum"); shown: root.showsPrices; bold: true }
    TableColumn {
        title: qsTrId("actions")
        width: 4 * root.buttonWidth
        centred: true

        TableCell {
            id: actions

            Row {
                Act { icon { name: "plus"; color: actions.color } iconStyle: "bold"; text: "+"; onClicked: root.document.increase(actions.record.id) }
                Act { icon { name: "minus"; color: actions.color } iconStyle: "bold"; text: "-"; onClicked: root.document.decrease(actions.record.id) }
                Act { icon { name: "pencil-simple"; color: actions.color } text: qsTrId("edit"); onClicked: root.document.editLine(actions.record.id) }
                Act { icon { name: "trash"; color: actions.selected ? actions.color : Theme.bad } text: qsTrId("delete"); onClicked: root.document.removeLine(actions.record.id) }
            }
        }
    }
}
