import Talvoro.Ui

RecordForm {
    editTitle: qsTrId("edit shift")

    FormTextArea { key: "notes"; title: qsTrId("notes") }
}
