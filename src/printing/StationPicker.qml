pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Asks on which print station something is to be printed.
PickerDialog {
    id: root

    list: Session.lists.printStations
    emptyText: qsTrId("No print stations available")
    row: ListRow {
        id: station

        required property string id
        required property string name
        required property string pageSize
        required property var printer
        required property var supportedTemplates

        width: ListView.view.width
        implicitHeight: 88
        icon.name: "printer"
        text: name
        onClicked: root.pick(station.id)
        onDoubleClicked: root.pick(station.id) // so does Enter
        tail: Column {
            width: Math.min(220, station.tailRoom)

            Repeater {
                model: [
                    qsTrId("printer") + ": " + (station.printer?.name ?? ""),
                    qsTrId("Page Size") + ": " + qsTrId(station.pageSize),
                    station.supportedTemplates.length > 0 ? qsTrId("Print Template") + ": " + station.supportedTemplates.map(name => qsTrId(name)).join(qsTrId(", ")) : ""
                ]
                delegate: Label {
                    required property string modelData

                    visible: modelData !== ""
                    width: parent?.width ?? 0
                    text: modelData
                    color: Theme.soft
                    font.pixelSize: 12
                }
            }
        }
    }
}
