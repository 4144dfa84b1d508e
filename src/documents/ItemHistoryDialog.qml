pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// How the stock of an item in an inventory came about in a period, document by document.
Popup {
    id: root

    required property var inventory
    required property var item
    property alias from: holder.from
    property alias to: holder.to
    property bool newestFirst: false
    readonly property string title: Translator.filled(qsTrId("item_history_title"), { name: item.name })

    function dateText(date: var): string { return Dates.formatDateTime(date, Translator.locale, "E yyyy/MM/dd a HH:mm") }
    function sideText(name: string, date: var): string { return date ? name + ": " + root.dateText(date) : "" }
    function choosePeriod() {
        Forms.show("Documents/HistoryPeriodDialog", { from: holder.from ?? null, to: holder.to ?? null }, period => {
            holder.from = period.from
            holder.to = period.to
        })
    }

    parent: T.Overlay.overlay
    anchors.centerIn: parent
    width: Math.min(1100, windowWidth - 32)
    height: windowHeight - 64
    modal: true

    StockHolder { id: holder; inventoryId: root.inventory.id; itemId: root.item.id; withHistory: true }

    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.title

        Label {
            id: heading

            anchors { left: parent.left; leftMargin: 24; right: filters.left; rightMargin: 16; top: parent.top }
            height: 64
            text: root.title
            font { pixelSize: Theme.titleSize; weight: Font.Bold }
            Accessible.role: Accessible.Heading
        }
        Button { id: filters; anchors { right: closing.left; rightMargin: 12; verticalCenter: heading.verticalCenter } icon.name: "calendar-blank"; text: qsTrId("Edit Filters"); onClicked: root.choosePeriod() }
        Button { id: closing; anchors { right: parent.right; rightMargin: 16; verticalCenter: heading.verticalCenter } focus: true; text: qsTrId("close"); onClicked: root.close() }
        Rule { id: line; anchors { left: parent.left; right: parent.right; top: heading.bottom } }
        Item {
            id: facts

            anchors { left: parent.left; right: parent.right; top: line.bottom }
            height: Theme.toolbarHeight

            Label {
                id: initial

                anchors { left: parent.left; leftMargin: 24; verticalCenter: parent.verticalCenter }
                text: qsTrId("Initial Quantity:") + " " + Numbers.formatNumberTrimmed(holder.figures?.initial ?? 0)
                font { pixelSize: Theme.textSize; weight: Font.Bold }
            }
            Label {
                anchors { left: initial.right; leftMargin: 24; right: order.left; rightMargin: 16; verticalCenter: parent.verticalCenter }
                text: root.sideText(qsTrId("from"), holder.from) + "  " + root.sideText(qsTrId("to"), holder.to)
                color: Theme.soft
            }
            CheckRow { id: order; anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter } width: 260; text: qsTrId("Descending order by date"); checked: root.newestFirst; onToggled: root.newestFirst = checked }
        }
        AsyncLoaderView {
            anchors { left: parent.left; right: parent.right; top: facts.bottom; bottom: parent.bottom; bottomMargin: 8 }
            pending: !holder.figures
            error: holder.error
            retryOffered: true
            onRetried: holder.load()

            Item {
                RecordTable {
                    id: table

                    anchors.fill: parent
                    rows: root.newestFirst ? Array.from(holder.figures.movements).reverse() : holder.figures.movements
                    nameKey: "title"
                    minimumWidth: 760

                    TableColumn { key: "title"; title: qsTrId("type"); share: 1.5 }
                    TableColumn { key: "client"; title: qsTrId("client") }
                    TableColumn { key: "date"; title: qsTrId("inventoryDate"); share: 1.5; function textOf(date: var): string { return root.dateText(date) } }
                    TableColumn {
                        key: "change"
                        title: qsTrId("quantity")
                        width: 110
                        centred: true

                        TableCell {
                            id: cell

                            Figure { anchors.centerIn: parent; value: cell.value; places: 5; decimals: 3; color: cell.value > 0 ? Theme.good : Theme.bad; font { family: Theme.fontFamily; pixelSize: Theme.controlSize; weight: Font.Bold } }
                        }
                    }
                    FigureColumn { key: "balance"; title: qsTrId("Quantity in inventory"); width: 130 }
                    FigureColumn { key: "costPrice"; title: qsTrId("cost price"); width: 110; shown: Session.rights.canShowCostPrices === true }
                }
                Label {
                    visible: table.view.count === 0
                    anchors.centerIn: parent
                    text: qsTrId("No inventory history found for this item and period")
                    font.pixelSize: Theme.textSize
                    color: Theme.soft
                }
            }
        }
    }
}
