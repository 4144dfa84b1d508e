/// The form of records that lie in others of their kind and have nothing but a title.
RecordForm {
    id: root

    addTitle: qsTrId("add category")
    editTitle: qsTrId("edit category")

    FormText { key: "title"; title: qsTrId("title"); mandatory: true }
    FormParent { title: qsTrId("parent category"); list: root.list }
}
