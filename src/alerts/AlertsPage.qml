import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("alert")
    list: Session.lists.alerts
    barNeeded: false
    view.emptyIcon: "bell-slash"
}
