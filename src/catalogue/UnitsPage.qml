import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("units")
    list: Session.lists.units
}
