import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The fund accounts with the money in them, or what came into them and went out in a period.
ListPage {
    id: root

    readonly property string first: list.selection.ids[0] ?? ""
    readonly property var period: Session.lists.fundAccounts.pagePeriod

    function sideText(name: string, date: var): string { return date ? name + ": " + Dates.formatDateTime(new Date(date), Translator.locale, "E yyyy/MM/dd a HH:mm") : "" }
    function choosePeriod(period: var, use: var) { Forms.show("Documents/HistoryPeriodDialog", { period: period }, use) }
    /// Asks for the period first, and shows nothing without an answer.
    function showHistory() {
        const account = root.list.record(root.first)
        root.choosePeriod(Session.lists.fundAccounts.historyPeriod, period => Forms.show("Cash/FundHistoryDialog", { account: account, period: period }))
    }

    title: qsTrId("settings.sections.fundAccounts")
    note: [root.sideText(qsTrId("from"), period.from), root.sideText(qsTrId("to"), period.to)].join("  ").trim()
    list: Session.lists.fundAccounts
    barNeeded: false
    bar.filtersOffered: Session.rights.canShowFundBalance === true
    bar.filtered: note !== ""
    onFiltersClicked: root.choosePeriod(root.period, period => Session.lists.fundAccounts.pagePeriod = period)
    Component.onDestruction: if (Session.lists) Session.lists.fundAccounts.period = {}
    actions: ToolButton {
        width: root.actionWidth
        visible: Session.rights.canShowFundHistory === true
        enabled: root.first !== ""
        text: qsTrId("fundAccountHistory")
        icon.name: "clock-counter-clockwise"
        onClicked: root.showHistory()
    }
    Binding { target: Session.lists.fundAccounts; property: "period"; value: root.visible ? root.period : ({}) }
}
