import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui

/// The devices around the till.
FormTab {
    id: root

    title: qsTrId("Hardware")
    icon: "printer"

    FormPicker { key: "defaultPrintStation"; title: qsTrId("default print station"); list: Session.lists.printStations; byId: true }
    FormText { key: "cashDrawerCommand"; title: qsTrId("Cash drawer command"); leftToRight: true }
    FormPicker {
        key: "defaultPrinter"
        title: qsTrId("cash drawer printer")
        list: Session.lists.printers
        clearable: false
        footer: Button {
            text: qsTrId("Test")
            icon.name: "printer"
            implicitHeight: Theme.rowHeight
            onClicked: Printing.testCashDrawer(root.editor.value("defaultPrinter") ?? {}, root.editor.value("cashDrawerCommand") ?? "")
        }
    }
}
