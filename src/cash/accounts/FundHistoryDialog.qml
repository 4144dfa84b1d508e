pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Cash
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// How the money in a fund account came about in a period, voucher by voucher.
HistoryDialog {
    id: root

    required property var account ///< its record
    readonly property bool balanceShown: Session.rights.canShowFundBalance === true

    title: Translator.filled(qsTrId("account_history_title"), { title: qsTrId(account.title) })
    initial: balanceShown ? qsTrId("Initial Balance:") + " " + Translator.isolated(Numbers.formatNumberTrimmed(movements.initial ?? 0)) : ""
    pending: !movements.ready
    error: movements.error
    count: movements.count
    emptyText: qsTrId("no account history")
    onRetried: movements.load()
    onPeriodChanged: Session.lists.fundAccounts.historyPeriod = root.period

    FundHistoryRows { id: movements; accountId: root.account.id; period: root.period; newestFirst: root.newestFirst }

    table: RecordTable {
        rows: movements
        nameKey: "title"
        minimumWidth: 680

        TableColumn { key: "title"; title: qsTrId("type"); share: 1.2 }
        TableColumn { key: "date"; title: qsTrId("date"); share: 1.2; function textOf(date: var): string { return root.dateText(date) } }
        TableColumn { key: "method"; title: qsTrId("paymentMethod") }
        ChangeColumn { title: qsTrId("value"); width: 130 }
        FigureColumn { key: "balance"; title: qsTrId("fundTotal"); width: 150; places: 7; shown: root.balanceShown }
    }
}
