import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui

/// A right click offers to try the station out.
RecordRow {
    id: root

    warning: root.model.warning || (root.model.supportedTemplates?.length === 0 ? qsTrId("no document type") : "")

    function openMenu(place: point) {
        const menu = menuComponent.createObject(root) as Menu
        menu.closed.connect(() => menu.destroy(1000)) // what was chosen runs after the closing
        menu.openAtPointer(root, place)
    }

    Keys.onMenuPressed: root.openMenu(Qt.point(root.width / 2, root.height / 2))

    RightClick {
        onTapped: point => root.openMenu(point.position)
    }
    Component {
        id: menuComponent

        Menu {
            entries: [{ text: qsTrId("Print test page"), icon: "printer", choose: () => Printing.printTestPage(Session.lists.printStations.record(root.model.id)) }]
        }
    }
}
