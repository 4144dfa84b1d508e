import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What the shop has been told, the latest at the end, where the page begins. Whoever opens it has seen all that is there.
ListPage {
    id: root

    property bool beginning: false ///< until this visit has its rows

    function begin() {
        root.beginning = true
        Session.lists.notifications.markAllSeen()
    }

    title: qsTrId("notifications")
    list: Session.lists.notifications
    bar.selectAllOffered: false
    view.emptyIcon: "bell-slash"
    view.emptyNote: qsTrId("notifications will appear here when created")
    onVisibleChanged: if (root.visible) root.begin()
    Component.onCompleted: root.begin()

    Connections {
        target: root.view

        function onOpened(id: string) { Session.lists.notifications.show(id) }
    }
    Connections {
        target: root.list

        function onLoadingChanged() {
            if (root.beginning && !root.list.loading) {
                root.beginning = false
                Qt.callLater(() => root.view.records.goToLast()) // the view is only now being made
            }
        }
    }
}
