import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("roles")
    list: Session.lists.roles
}
