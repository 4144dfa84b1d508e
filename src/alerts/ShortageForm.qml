import Talvoro.Session
import Talvoro.Ui

RecordForm {
    id: root

    property bool _checking: false

    function save() {
        if (root.recordId !== "") {
            root.editor.save()
            return
        }
        root._checking = true
        Session.lists.shortages.checkNew(title.value, description.value ?? "", wanted => {
            root._checking = false
            if (wanted)
                root.editor.save()
        })
    }

    addTitle: qsTrId("add shortage")
    editTitle: qsTrId("edit shortage")
    busy: editor.saving || _checking

    FormText { id: title; key: "title"; title: qsTrId("title"); mandatory: true }
    FormTextArea { id: description; key: "description"; title: qsTrId("description") }
}
