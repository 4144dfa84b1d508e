import QtQuick
import Talvoro.Ui

/// The last question before the open shift is closed. Its record is the answer.
RecordForm {
    id: root

    property bool isEmpty: false ///< nothing was made in it
    readonly property var shifts: list
    readonly property int progress: shifts.closingProgress

    addTitle: isEmpty ? qsTrId("there is no documents to save, continue saving?") : qsTrId("Are you sure you want to close this shift?")
    acceptText: qsTrId("confirm")
    unsaved: editor.changed || busy // the first shift of an old shop takes its time, and stays open when the program ends meanwhile
    lastWord: ProgressBar {
        anchors { left: parent?.left; right: parent?.right }
        visible: root.progress >= 0
        radius: 0
        percent: root.progress
    }

    FormText { key: "notes"; title: qsTrId("notes"); wide: true }
}
