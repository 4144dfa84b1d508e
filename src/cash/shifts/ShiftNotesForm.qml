import Talvoro.Ui

RecordForm {
    editTitle: qsTrId("edit shift")

    FormField {
        id: notes

        key: "notes"
        title: qsTrId("notes")

        TextArea { text: notes.value ?? ""; onTextEdited: notes.edit(text) }
    }
}
