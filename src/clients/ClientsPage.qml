import QtQuick
import Talvoro.Session
import Talvoro.Ui

ListPage {
    title: qsTrId("suppliers & customers")
    list: Session.lists.clients
}
