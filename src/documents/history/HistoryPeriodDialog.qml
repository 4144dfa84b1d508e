import Talvoro.Session
import Talvoro.Ui

/// Asks for the period of a history. It answers `from` and `to`, either of which may be null, and the record of the `shift` whose
/// bounds they are, or null.
DialogFrame {
    id: root

    property var period: ({})
    property var from: period.from ?? null
    property var to: period.to ?? null
    property var shift: period.shift ?? null

    function chooseShift(shift: var) {
        root.shift = shift
        root.from = shift ? Session.lists.shifts.startOf(shift.id) : null
        root.to = shift ? new Date(shift.endDate) : null
    }

    title: qsTrId("period")
    acceptText: qsTrId("show results")
    acceptEnabled: dates.error === ""
    onOpened: if (root.from || root.to) root.leadToAccept() // as it is, it mostly does
    onAccepted: root.answer({ from: root.from, to: root.to, shift: root.shift })

    Section {
        wide: true
        title: qsTrId("shift")

        RecordPicker { list: Session.lists.shifts; records: root.shift ? [root.shift] : []; onPicked: shifts => root.chooseShift(shifts[0] ?? null) }
    }
    Section {
        wide: true
        enabled: !root.shift

        PeriodField {
            id: dates

            from: root.from
            to: root.to
            onEdited: (from, to) => {
                root.from = from
                root.to = to
            }
        }
    }
}
