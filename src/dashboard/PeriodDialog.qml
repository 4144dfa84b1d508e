import QtQuick
import Talvoro.Ui

/// Asks of which period the dashboard tells. It answers what `DashboardHolder` takes.
DialogFrame {
    id: root

    required property var period
    property bool custom: !!period.to
    property var from: period.to ? period.from : new Date(new Date().setHours(0, 0, 0, 0))
    property var to: period.to ?? new Date()

    title: qsTrId("period")
    acceptText: qsTrId("apply")
    acceptEnabled: !custom || dates.error === ""
    onAccepted: root.answer(custom ? { from: root.from, to: root.to } : {})

    Section {
        wide: true

        ChoiceBar {
            options: [{ text: qsTrId("current shift"), value: false }, { text: qsTrId("custom range"), value: true }]
            value: root.custom
            onChosen: value => root.custom = value
        }
    }
    Section {
        enabled: root.custom
        wide: true

        PeriodField {
            id: dates

            from: root.from
            to: root.to
            error: from && from > to ? qsTrId("The period ends before it begins") : ""
            onEdited: (from, to) => {
                root.from = from
                root.to = to ?? root.to
            }
        }
    }
}
