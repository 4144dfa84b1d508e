import Talvoro.Ui

RecordForm {
    FormText { key: "title"; title: qsTrId("title"); mandatory: true; translated: true }
}
