import Talvoro.Session
import Talvoro.Ui

RecordForm {
    FormText { key: "title"; title: qsTrId("title"); mandatory: true }
    FormParent { title: qsTrId("parent category"); list: Session.lists.clientCategories }
}
