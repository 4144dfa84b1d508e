import Talvoro.Ui

RecordCell {
    id: root

    below: FundBalance { account: root.model; selected: root.selected }
}
