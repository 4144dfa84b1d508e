pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Dashboard
import Talvoro.Session
import Talvoro.Ui

/// How the shop is doing in a period: its key figures, and a card for each thing to look into.
Page {
    id: root

    readonly property bool roomy: column.width > 700
    readonly property bool profitsShown: Session.rights.canShowProfitsReports === true
    readonly property bool expensesShown: Session.rights.canShowExpensesValue === true
    readonly property bool fundsShown: Session.rights.canShowFundBalance === true
    readonly property bool stockShown: Session.rights.canShowQuantities === true
    readonly property var sales: holder.figures.sales.value
    readonly property var expenses: holder.figures.expenses.error ? 0 : holder.figures.expenses.value
    readonly property var period: holder.period
    readonly property string periodName: {
        if (root.period.shift)
            return qsTrId("shift") + " " + root.dateText(new Date(root.period.shift.endDate))
        return root.period.to ? qsTrId("custom range") : qsTrId("current shift")
    }

    function dateText(date: var): string { return Dates.formatDateTime(date, Translator.locale, "E yyyy/MM/dd a HH:mm") }
    function amountText(amount: var): string { return amount === undefined ? "" : Numbers.formatNumberTrimmed(amount, 2) }
    function toneOf(amount: var): color { return amount < 0 ? Theme.bad : Theme.good }
    function choosePeriod() { Forms.show("Dashboard/PeriodDialog", { period: holder.period }, period => holder.period = period) }

    title: qsTrId("Dashboard")
    bare: true
    actions: [
        Button { anchors.verticalCenter: parent.verticalCenter; kind: Button.Quiet; icon.name: "calendar-blank"; text: root.periodName; onClicked: root.choosePeriod() },
        IconButton { size: Theme.toolbarHeight; icon.name: "arrows-clockwise"; text: qsTrId("refresh"); onClicked: holder.load() }
    ]
    onVisibleChanged: if (root.visible) holder.load()
    Component.onCompleted: holder.load()

    DashboardHolder { id: holder }
    AsyncLoaderView {
        visible: !holder.to
        anchors.fill: parent
        pending: true
        error: holder.error
        retryOffered: true
        onRetried: holder.load()
    }
    ScrollArea {
        visible: !!holder.to
        anchors { fill: parent; rightMargin: -16 } // its bar stands beside the cards
        contentHeight: column.height

        Column {
            id: column

            anchors { left: parent.left; right: parent.right; rightMargin: 16 }
            spacing: 16

            ButtonBase {
                id: period

                anchors.left: parent.left
                width: Math.min(periodRow.width + 16, parent.width)
                height: Theme.controlHeight
                text: {
                    const to = holder.to ? root.dateText(holder.to) : ""
                    const dates = holder.from ? qsTrId("from") + ": " + root.dateText(holder.from) + "  " + qsTrId("to") + ": " + to : to
                    return root.periodName + "  (" + dates + ")"
                }
                onClicked: root.choosePeriod()

                background: Item {
                    HoverFace { control: period; anchors.fill: parent; radius: Theme.controlRadius }
                    FocusRing { control: period; gap: -2 }
                }
                contentItem: Item {
                    Row {
                        id: periodRow

                        anchors { left: parent.left; leftMargin: 8; verticalCenter: parent.verticalCenter }
                        spacing: 8

                        Icon { name: "clock"; color: Theme.soft }
                        Label {
                            width: Math.min(implicitWidth, column.width - 72)
                            height: 20
                            text: period.text
                            font { pixelSize: Theme.textSize; weight: Font.Bold }
                            color: Theme.soft
                            Accessible.ignored: true
                        }
                        Icon { name: "pencil-simple"; color: Theme.soft }
                    }
                }
            }
            Flow {
                id: tiles

                readonly property int columns: width >= 1280 ? 6 : width >= 632 ? 3 : width >= 416 ? 2 : 1
                readonly property real tileWidth: Math.floor((width + spacing) / columns - spacing)

                anchors { left: parent.left; right: parent.right }
                spacing: 16

                component Tile: FigureTile { width: tiles.tileWidth; error: holder.figures.sales.error ?? "" }
                component Amount: Tile { unit: Theme.currencySign }

                Amount { title: qsTrId("net sales"); value: root.amountText(root.sales?.netTotal); icon: "cash-register"; tone: Theme.primary }
                Amount { visible: root.profitsShown; title: qsTrId("Total profits"); value: root.amountText(root.sales?.profit); icon: "trend-up"; tone: root.toneOf(root.sales?.profit) }
                Amount { visible: root.expensesShown; title: qsTrId("Total expenses"); value: root.amountText(root.expenses); icon: "money"; tone: Theme.warn }
                Amount {
                    readonly property var profit: root.sales === undefined || root.expenses === undefined ? undefined : root.sales.profit - root.expenses

                    visible: root.profitsShown && root.expensesShown
                    title: qsTrId("netProfits")
                    value: root.amountText(profit)
                    icon: "wallet"
                    tone: root.toneOf(profit)
                }
                Tile {
                    visible: root.profitsShown
                    title: qsTrId("profit margin")
                    value: !root.sales ? "" : isFinite(root.sales.margin) ? Numbers.formatNumberTrimmed(root.sales.margin, 1) + "%" : "—"
                    icon: "percent"
                    tone: Theme.accent
                }
                Tile { title: qsTrId("transactions"); value: root.sales?.documentsCount ?? ""; icon: "receipt"; tone: Theme.primary }
            }
            Item { // one column, or two with the wider one first
                id: cards

                readonly property real wide: root.roomy && (root.fundsShown || root.stockShown) ? Math.floor((width + 16) * (width < 900 ? 1 / 2 : 2 / 3)) - 16 : width // like the tiles above, where names have room

                anchors { left: parent.left; right: parent.right }
                height: root.roomy ? Math.max(first.height, second.height) + 16 : first.height + second.height + 32

                Column {
                    id: first

                    anchors.left: parent.left
                    width: cards.wide
                    spacing: 16

                    FigureCard {
                        width: parent.width
                        title: qsTrId("sales over time")
                        emptyText: qsTrId("no sales in this period")
                        figure: holder.figures.sales
                        empty: chart.count === 0

                        BarChart { id: chart; x: 16; y: 16; width: parent.width - 32; height: 276; hours: holder.hours }
                    }
                    FigureCard {
                        width: parent.width
                        title: qsTrId("top products")
                        emptyText: qsTrId("no sales in this period")
                        figure: holder.figures.topProducts

                        FigureRows {
                            entries: holder.figures.topProducts.value
                            nameKey: "name"
                            valueKey: "netTotal"
                            ranked: true
                            unit: Theme.currencySign

                            function noteOf(entry: var): string { return qsTrId("quantity") + ": " + Translator.isolated(Numbers.formatNumberTrimmed(entry.quantity, 3)) }
                        }
                    }
                }
                Column {
                    id: second

                    anchors.right: parent.right
                    y: root.roomy ? 0 : first.height + 16
                    width: root.roomy ? Math.max(0, parent.width - cards.wide - 16) : parent.width
                    spacing: 16

                    FigureCard {
                        visible: root.fundsShown
                        width: parent.width
                        title: qsTrId("cash balances")
                        emptyText: qsTrId("no fundAccounts found")
                        figure: holder.figures.cashBalances

                        FigureRows {
                            entries: holder.figures.cashBalances.value
                            nameKey: "title"
                            valueKey: "balance"
                            icon: "wallet"
                            unit: Theme.currencySign

                            function toneOf(entry: var): color { return root.toneOf(entry.balance) }
                        }
                    }
                    FigureCard {
                        visible: root.stockShown
                        width: parent.width
                        title: qsTrId("low stock")
                        emptyText: qsTrId("no low stock")
                        badge: figure.count > 0 ? figure.count : ""
                        figure: holder.figures.lowStock

                        FigureRows {
                            entries: holder.figures.lowStock.value
                            nameKey: "name"
                            icon: "warning"
                            iconColor: Theme.warn

                            function textOf(entry: var): string { return Numbers.formatNumberTrimmed(entry.quantity, 3) + " / " + Numbers.formatNumberTrimmed(entry.minimum, 3) }
                        }
                    }
                }
            }
        }
    }
}
