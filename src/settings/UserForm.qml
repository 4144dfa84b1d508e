import Talvoro.Ui

RecordForm {
    id: root

    function save() {
        if (fields.check())
            root.editor.save()
    }

    noun: qsTrId("user")
    acceptEnabled: true // pressing it says what is missing
    onOpened: fields.focusFirst()

    UserFields { id: fields; editor: root.editor }
}
