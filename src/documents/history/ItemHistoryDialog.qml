pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// How the stock of an item in an inventory came about in a period, document by document.
HistoryDialog {
    id: root

    required property var inventory
    required property var item

    readonly property bool stockShown: Session.rights.canShowQuantities === true

    title: Translator.filled(qsTrId("item_history_title"), { name: item.name })
    initial: stockShown ? qsTrId("Initial Quantity:") + " " + Translator.isolated(Numbers.formatNumberTrimmed(movements.initial ?? 0)) : ""
    pending: !movements.ready
    error: movements.error
    count: movements.count
    emptyText: qsTrId("No inventory history found for this item and period")
    onRetried: movements.load()

    StockHistoryRows { id: movements; inventoryId: root.inventory.id; itemId: root.item.id; period: root.period; newestFirst: root.newestFirst }

    table: RecordTable {
        rows: movements
        nameKey: "title"
        minimumWidth: 760

        TableColumn { key: "title"; title: qsTrId("type"); share: 1.5 }
        TableColumn { key: "client"; title: qsTrId("client") }
        TableColumn { key: "date"; title: qsTrId("inventoryDate"); share: 1.5; function textOf(date: var): string { return root.dateText(date) } }
        ChangeColumn { title: qsTrId("quantity") }
        FigureColumn { key: "balance"; title: qsTrId("Quantity in inventory"); width: 130; shown: root.stockShown }
        FigureColumn { key: "costPrice"; title: qsTrId("cost price"); width: 110; shown: Session.rights.canShowCostPrices === true }
    }
}
