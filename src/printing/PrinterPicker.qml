pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Asks for a printer of the system.
PickerDialog {
    id: root

    title: qsTrId("Select Printer")
    list: Session.lists.printers
    emptyText: qsTrId("no printers found")
    row: ListRow {
        required property string id
        required property string name

        width: ListView.view.width
        icon.name: "printer"
        text: name
        onClicked: root.pick(id)
        onDoubleClicked: root.pick(id) // so does Enter
    }
}
