import QtQuick
import QtQuick.Templates as T
import Talvoro.App
import Talvoro.Ui

/// Shows what the program still does before it ends, or why there is no backup.
Item {
    id: root

    readonly property bool hasFailed: ClosingHolder.stage === ClosingHolder.Failed

    ProgressDialog {
        readonly property bool sending: ClosingHolder.stage === ClosingHolder.Sending

        visible: !root.hasFailed
        text: sending ? qsTrId("sending reports before closing") : qsTrId("saving a backup")
        percent: sending ? -1 : ClosingHolder.progress
    }
    Question {
        visible: root.hasFailed
        closePolicy: T.Popup.NoAutoClose
        iconName: "warning"
        title: qsTrId("no backup on closing")
        text: ClosingHolder.problem
        answers: [{ text: qsTrId("try again"), icon: "arrows-clockwise", colour: "good" }, { text: qsTrId("close without a backup"), icon: "x", colour: "bad" }]
        onAnswered: reply => reply.answer === 0 ? ClosingHolder.backUpAgain() : ClosingHolder.closeWithoutBackup()
    }
}
