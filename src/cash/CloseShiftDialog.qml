import Talvoro.Ui

/// The last question before the open shift is closed. Its record is the answer.
RecordForm {
    property bool isEmpty: false ///< nothing was made in it

    addTitle: isEmpty ? qsTrId("there is no documents to save, continue saving?") : qsTrId("Are you sure you want to close this shift?")
    acceptText: qsTrId("confirm")

    FormText { key: "notes"; title: qsTrId("notes"); wide: true }
}
