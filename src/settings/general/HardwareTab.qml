import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui

/// The devices around the till.
FormTab {
    title: qsTrId("Hardware")
    icon: "printer"

    FormPicker { key: "defaultPrintStation"; title: qsTrId("default print station"); list: Session.lists.printStations; byId: true }
    FormPicker { key: "defaultSmartScale"; title: qsTrId("default smart scale"); list: Session.lists.smartScales; byId: true }
    FormText { id: command; key: "cashDrawerCommand"; title: qsTrId("Cash drawer command"); leftToRight: true }
    FormPicker {
        id: printer

        key: "defaultPrinter"
        title: qsTrId("cash drawer printer")
        list: Session.lists.printers
        clearable: false
        footer: Button {
            y: 8
            text: qsTrId("Test")
            icon.name: "printer"
            implicitHeight: Theme.rowHeight
            onClicked: Printing.testCashDrawer(printer.value ?? {}, command.value ?? "")
        }
    }
}
