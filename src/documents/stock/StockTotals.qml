pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// What all goods of an inventory come to, as far as the user may see it.
Item {
    id: root

    required property string inventoryId
    readonly property var rights: Session.rights
    readonly property var figures: holder.figures
    readonly property string error: holder.error
    readonly property int shown: Number(rights.canShowQuantities) + Number(rights.canShowCostPrices) + Number(rights.canShowSalePrices)

    component Total: Item {
        id: total

        property string title
        property string icon
        property color tone
        property string value

        width: (parent as Row).width / root.shown
        height: root.height
        Accessible.role: Accessible.StaticText
        Accessible.name: title + ": " + value

        Column {
            anchors.centerIn: parent
            spacing: 4

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: 6

                Icon { name: total.icon; color: total.tone }
                Label { height: 20; text: total.title; color: Theme.soft; Accessible.ignored: true }
            }
            Label { visible: total.value !== ""; anchors.horizontalCenter: parent.horizontalCenter; text: total.value; font { pixelSize: Theme.textSize; weight: Font.Bold } Accessible.ignored: true }
            Spinner { visible: total.value === "" && root.error === ""; anchors.horizontalCenter: parent.horizontalCenter; color: total.tone }
        }
    }

    function amountText(amount: var): string { return amount === undefined ? "" : Numbers.withUnit(amount, 2, Theme.currencySign) }

    implicitHeight: shown > 0 ? 72 : 0
    onVisibleChanged: if (root.visible) holder.load()

    StockHolder { id: holder; inventoryId: root.inventoryId }
    Rule { anchors { left: parent.left; right: parent.right; top: parent.top } }
    Row {
        anchors.fill: parent
        visible: root.error === ""

        Total { visible: root.rights.canShowQuantities; title: qsTrId("quantity"); icon: "package"; tone: Theme.primary; value: root.figures ? Numbers.formatNumberTrimmed(root.figures.quantity) : "" }
        Total { visible: root.rights.canShowCostPrices; title: qsTrId("totalCost"); icon: "wallet"; tone: Theme.warn; value: root.amountText(root.figures?.cost) }
        Total { visible: root.rights.canShowSalePrices; title: qsTrId("Total Sales"); icon: "trend-up"; tone: Theme.good; value: root.amountText(root.figures?.sale) }
    }
    Label { anchors.centerIn: parent; width: parent.width - 32; horizontalAlignment: Text.AlignHCenter; text: root.error; color: Theme.bad }
}
