import Talvoro.Session
import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("addGroup")
    editTitle: qsTrId("edit group")

    FormText { key: "title"; title: qsTrId("title"); mandatory: true }
    FormParent { title: qsTrId("parent group"); list: Session.lists.itemGroups }
    FormColour { key: "color"; title: qsTrId("color") }
    FormPicture { key: "image"; title: qsTrId("picture"); whole: true; symbol: "image" }
}
