import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("settings.sections.pricesList")
    list: Session.lists.prices
    several: false
}
