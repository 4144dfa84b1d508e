import Talvoro.Ui

RecordForm {
    FormText { key: "value"; title: "Note"; mandatory: true }
}
