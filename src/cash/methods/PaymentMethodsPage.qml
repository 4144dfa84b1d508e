import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("settings.sections.paymentMethods")
    list: Session.lists.paymentMethods
    barNeeded: false
}
