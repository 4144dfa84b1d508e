import Talvoro.Ui

RecordForm {
    id: root

    function save() { fields.submit(() => root.editor.save()) }

    addTitle: qsTrId("add user")
    editTitle: qsTrId("edit user")
    acceptEnabled: true // pressing it says what is missing
    onVisibleChanged: if (visible) fields.focusFirst()

    UserFields { id: fields; editor: root.editor }
}
