import Talvoro.Ui

/// Asks for the period of an item's history, and answers its `from` and `to`, either of which may be null.
DialogFrame {
    id: root

    property var from: null
    property var to: null

    title: qsTrId("period")
    acceptText: qsTrId("apply")
    acceptEnabled: dates.error === ""
    onOpened: if (root.from || root.to) root.leadToAccept() // as it is, it mostly does
    onAccepted: root.answer({ from: root.from, to: root.to })

    Section {
        wide: true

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
