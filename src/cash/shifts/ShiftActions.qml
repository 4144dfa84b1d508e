import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Where the summary of a shift leads: to its documents, its reports and a money transfer.
Flow {
    id: root

    required property var part  ///< of a `ShiftHolder`
    required property var where ///< what a list shows these documents by
    readonly property int documents: part?.documents ?? 0

    spacing: 12

    Button {
        enabled: root.documents > 0 && Session.rights.canShowDocuments === true
        icon.name: "files"
        text: qsTrId("View Documents") + " (" + root.documents + ")"
        onClicked: Forms.show("Documents/DocumentsDialog", { title: root.part.name || qsTrId("documents"), where: root.where })
    }
    Loader {
        id: reports

        visible: source != ""
        enabled: root.documents > 0 && Session.rights.canShowReports === true
        source: Session.lists.shifts.reportsButton

        Binding { target: reports.item; when: reports.item; property: "shiftEnd"; value: root.where.shiftEnd }
        Binding { target: reports.item; when: reports.item; property: "userId"; value: root.part?.userId ?? "" }
    }
    Button {
        enabled: Session.rights.canAddDocuments === true
        icon.name: "arrows-left-right"
        text: qsTrId("moneyTransfer")
        onClicked: Session.lists.shifts.transferMoney()
    }
}
