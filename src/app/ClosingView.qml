import QtQuick
import QtQuick.Templates as T
import Talvoro.App
import Talvoro.Ui

/// Shows how far the backup is that is made before the program ends, or why there is none.
Item {
    id: root

    readonly property bool hasFailed: ClosingHolder.stage === ClosingHolder.Failed

    ProgressDialog { visible: !root.hasFailed; text: qsTrId("saving a backup"); percent: ClosingHolder.progress }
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
