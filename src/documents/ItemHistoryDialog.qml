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
    readonly property var movements: holder.figures?.movements ?? []

    title: Translator.filled(qsTrId("item_history_title"), { name: item.name })
    initial: qsTrId("Initial Quantity:") + " " + Numbers.formatNumberTrimmed(holder.figures?.initial ?? 0)
    pending: !holder.figures
    error: holder.error
    count: movements.length
    emptyText: qsTrId("No inventory history found for this item and period")
    onRetried: holder.load()

    StockHolder { id: holder; inventoryId: root.inventory.id; itemId: root.item.id; withHistory: true; from: root.period.from; to: root.period.to }

    table: RecordTable {
        rows: root.newestFirst ? Array.from(root.movements).reverse() : root.movements
        nameKey: "title"
        minimumWidth: 760

        TableColumn { key: "title"; title: qsTrId("type"); share: 1.5 }
        TableColumn { key: "client"; title: qsTrId("client") }
        TableColumn { key: "date"; title: qsTrId("inventoryDate"); share: 1.5; function textOf(date: var): string { return root.dateText(date) } }
        ChangeColumn { title: qsTrId("quantity") }
        FigureColumn { key: "balance"; title: qsTrId("Quantity in inventory"); width: 130 }
        FigureColumn { key: "costPrice"; title: qsTrId("cost price"); width: 110; shown: Session.rights.canShowCostPrices === true }
    }
}
