import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add unit")
    editTitle: qsTrId("edit unit")

    FormText { key: "name"; title: qsTrId("name"); mandatory: true; translated: true }
}
