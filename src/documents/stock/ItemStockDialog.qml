import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// An item as it lies in an inventory. From here its history opens.
DialogFrame {
    id: root

    required property var inventory
    required property var item
    readonly property var rights: Session.rights
    readonly property bool counted: !item.isService
    readonly property bool quantityShown: counted && rights.canShowQuantities === true ///< and with it what all of them are worth
    readonly property var quantity: holder.figures?.quantity
    readonly property var price: item.defaultSalePrice

    component Detail: Item {
        id: detail

        property string name
        property string value
        default property alias content: slot.data

        width: (parent as SectionFlow)?.width ?? 0
        height: Math.max(48, text.implicitHeight + 24, slot.childrenRect.height + 16)

        Label { id: label; anchors { left: parent.left; leftMargin: 24 } width: 110; height: 48; text: detail.name; wrapMode: Text.Wrap; maximumLineCount: 2; color: Theme.soft }
        Label {
            id: text

            anchors { left: label.right; leftMargin: 12; right: parent.right; rightMargin: 24; verticalCenter: parent.verticalCenter }
            text: detail.value
            wrapMode: Text.Wrap
            font.pixelSize: Theme.textSize
        }
        Item { id: slot; anchors { left: label.right; leftMargin: 12; right: parent.right; rightMargin: 24; top: parent.top; topMargin: 8; bottom: parent.bottom; bottomMargin: 8 } }
        Rule { anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: 24; rightMargin: 24 } }
    }
    component Amount: Detail {
        id: line

        property real amount
        property var discount: null

        AmountView { anchors { left: parent?.left; verticalCenter: parent?.verticalCenter } amount: line.amount; discount: line.discount; inOneRow: true }
    }
    component Chips: Detail {
        id: chips

        property var texts

        visible: texts.length > 0

        Flow {
            width: parent?.width ?? 0
            spacing: 8

            Repeater {
                model: chips.texts
                delegate: Rectangle {
                    required property string modelData

                    width: chip.width + 16
                    height: 32
                    radius: Theme.controlRadius
                    color: Theme.sunk
                    border { width: 1; color: Theme.rule }

                    Label { id: chip; anchors.centerIn: parent; text: Translator.isolated(parent.modelData) }
                }
            }
        }
    }

    function lastMonth(): var {
        const now = new Date()
        return { from: new Date(now.getFullYear(), now.getMonth() - 1, now.getDate()), to: Dates.endOfDay(now) }
    }

    title: item.name
    iconName: "package"
    cancelText: qsTrId("close")
    acceptText: qsTrId("Inventory History")
    acceptIcon: "clock-counter-clockwise"
    acceptOffered: rights.canShowInventoryHistory === true
    onAccepted: Forms.show("Documents/HistoryPeriodDialog", { period: root.lastMonth() }, period => {
        Forms.show("Documents/ItemHistoryDialog", { inventory: root.inventory, item: root.item, period: period })
        root.close()
    })

    StockHolder { id: holder; inventoryId: root.counted ? root.inventory.id : ""; itemId: root.item.id }

    Detail { visible: value !== ""; name: qsTrId("description"); value: root.item.description ?? "" }
    Detail { visible: root.quantityShown; name: qsTrId("quantity"); value: holder.error || (root.quantity === undefined ? "…" : Numbers.formatNumberTrimmed(root.quantity)) }
    Detail { name: qsTrId("type"); value: root.item.isService ? qsTrId("service") : qsTrId("product") }
    Detail { visible: !!root.item.group; name: qsTrId("group"); value: root.item.group?.title ?? "" }
    Detail { visible: !!root.item.unit; name: qsTrId("unit"); value: qsTrId(root.item.unit?.name ?? "") }
    Amount { visible: root.rights.canShowCostPrices === true; name: qsTrId("cost"); amount: root.item.costPrice ?? 0 }
    Amount { visible: root.rights.canShowSalePrices === true; name: qsTrId("salePrice"); amount: root.price.value; discount: root.price.discount ?? null }
    Amount { visible: root.quantityShown && root.rights.canShowCostPrices === true; name: qsTrId("totalCost"); amount: (root.item.costPrice ?? 0) * (root.quantity ?? 0) }
    Amount {
        visible: root.quantityShown && root.rights.canShowSalePrices === true
        name: qsTrId("totalSale")
        amount: root.price.value * (root.quantity ?? 0)
        discount: root.price.discount?.type === "Value" ? ({ type: "Value", value: root.price.discount.value * (root.quantity ?? 0) }) : root.price.discount ?? null
    }
    Chips { name: qsTrId("codes"); texts: root.item.codes }
    Chips { name: qsTrId("tags"); texts: root.item.tags }
}
