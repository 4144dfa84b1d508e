import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("countries")
    list: Session.lists.countries
}
