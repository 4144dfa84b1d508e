import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Asks of which period the dashboard tells. It answers what `DashboardHolder` takes.
DialogFrame {
    id: root

    required property var period
    property string kind: period.shift ? "shift" : period.to ? "custom" : "current"
    property var shift: period.shift ?? null ///< a record
    property var from: period.to ? period.from : Dates.startOfDay(new Date())
    property var to: period.to ?? Dates.endOfDay(new Date())

    title: qsTrId("period")
    acceptText: qsTrId("show results")
    acceptEnabled: kind === "shift" ? shift !== null : kind === "current" || dates.error === ""
    onAccepted: root.answer(kind === "shift" ? { shift: root.shift } : kind === "custom" ? { from: root.from, to: root.to } : {})

    Section {
        wide: true

        ChoiceBar {
            options: [{ text: qsTrId("current shift"), value: "current" }, { text: qsTrId("select shift"), value: "shift" }, { text: qsTrId("custom range"), value: "custom" }]
            value: root.kind
            onChosen: value => root.kind = value
        }
    }
    Section {
        visible: root.kind === "shift"
        wide: true

        RecordPicker { label: qsTrId("shift"); list: Session.lists.shifts; records: root.shift ? [root.shift] : []; onPicked: shifts => root.shift = shifts[0] ?? null }
    }
    Section {
        visible: root.kind === "custom"
        wide: true

        PeriodField {
            id: dates

            from: root.from
            to: root.to
            onEdited: (from, to) => {
                root.from = from
                root.to = to ?? root.to
            }
        }
    }
}
