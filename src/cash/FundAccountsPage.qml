import QtQuick
import Talvoro.Session
import Talvoro.Ui

ListPage {
    id: root

    readonly property string first: list.selection.ids[0] ?? ""

    /// Asks for the period first, and shows nothing without an answer.
    function showHistory() {
        const account = root.list.record(root.first)
        Forms.show("Documents/HistoryPeriodDialog", {}, period => Forms.show("Cash/FundHistoryDialog", { account: account, period: period }))
    }

    title: qsTrId("settings.sections.fundAccounts")
    list: Session.lists.fundAccounts
    barNeeded: false
    actions: ToolButton {
        visible: Session.rights.canShowFundHistory === true
        enabled: root.first !== ""
        text: qsTrId("fundAccountHistory")
        icon.name: "clock-counter-clockwise"
        onClicked: root.showHistory()
    }
}
