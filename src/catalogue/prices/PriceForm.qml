import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add price list")
    editTitle: qsTrId("edit price")

    FormText { key: "name"; title: qsTrId("name"); mandatory: true; translated: true }
}
