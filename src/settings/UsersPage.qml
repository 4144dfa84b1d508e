import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("users")
    list: Session.lists.users
    row: RecordRow { warning: model.isActive ? "" : qsTrId("inactive") }
    cell: RecordCell { warning: model.isActive ? "" : qsTrId("inactive") }
}
