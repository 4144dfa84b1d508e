import Talvoro.Ui

RecordRow {
    id: root

    tail: FundBalance { account: root.model; selected: root.selected; inLine: true }
}
