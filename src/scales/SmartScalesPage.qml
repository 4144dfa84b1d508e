import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("smartScales")
    list: Session.lists.smartScales
}
