import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What the shop has been told, the latest at the end, where the page begins. Whoever opens it has seen all that is there.
ListPage {
    id: root

    title: qsTrId("notifications")
    list: Session.lists.notifications
    bar.selectAllOffered: false
    view.emptyIcon: "bell-slash"
    view.emptyNote: qsTrId("notifications will appear here when created")
    onVisibleChanged: if (root.visible) Session.lists.notifications.markAllSeen()
    Component.onCompleted: Session.lists.notifications.markAllSeen()

    Connections {
        target: root.view

        function onOpened(id: string) { Session.lists.notifications.show(id) }
    }
}
