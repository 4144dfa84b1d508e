import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add fund account")
    editTitle: qsTrId("edit FundAccount")

    FormText { key: "title"; title: qsTrId("title"); mandatory: true; translated: true }
}
