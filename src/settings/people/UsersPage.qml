import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("users")
    list: Session.lists.users
}
