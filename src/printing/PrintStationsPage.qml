import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("settings.sections.printStations")
    list: Session.lists.printStations
    barNeeded: false
}
