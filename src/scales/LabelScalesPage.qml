import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("labelScales")
    list: Session.lists.labelScales
}
