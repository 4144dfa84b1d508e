import Talvoro.Ui

RecordForm {
    id: root

    function save() {
        if (fields.check())
            root.editor.save()
    }

    addTitle: qsTrId("add user")
    editTitle: qsTrId("edit user")
    acceptEnabled: true // pressing it says what is missing
    onVisibleChanged: if (visible) fields.focusFirst()

    UserFields { id: fields; editor: root.editor }
}
