import Talvoro.Ui

RecordTable {
    TableColumn { key: "value"; title: "Note" }
    TableColumn { key: "id"; title: "Number"; choice: "Number" }
}
