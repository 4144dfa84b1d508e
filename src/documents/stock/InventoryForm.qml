import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add inventory")
    editTitle: qsTrId("edit inventory")

    FormText { key: "name"; title: qsTrId("name"); mandatory: true; translated: true }
}
