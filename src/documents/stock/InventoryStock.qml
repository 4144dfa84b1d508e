import QtQuick
import Talvoro.Catalogue
import Talvoro.Session
import Talvoro.Ui

/// What lies in an inventory, item by item and altogether.
FocusScope {
    id: root

    required property string inventoryId

    ItemsBrowser {
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: totals.top }
        focus: true
        place: "InventoriesPage"
        selecting: false
        groupsEditable: true
        where: ({ inventory: root.inventoryId })
        onPicked: item => Forms.show("Documents/ItemStockDialog", { inventory: Session.lists.inventories.record(root.inventoryId), item: item })
    }
    StockTotals { id: totals; inventoryId: root.inventoryId; anchors { left: parent.left; right: parent.right; bottom: parent.bottom } }
}
