import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("settings.sections.fundAccounts")
    list: Session.lists.fundAccounts
    barNeeded: false
}
