import Talvoro.Ui

RecordForm {
    FormText { key: "name"; title: qsTrId("name"); mandatory: true; translated: true }
}
