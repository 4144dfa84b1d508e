import QtQuick
import Talvoro.Ui

/// Takes the place of the program's window when it cannot even begin.
AppWindow {
    id: root

    required property string problem
    property bool wantsRetry: false

    width: 800
    height: 480
    visible: true
    title: "Talvoro POS"

    ProblemPage {
        anchors.fill: parent
        problem: root.problem
        onRetryClicked: {
            root.wantsRetry = true
            root.close()
        }

        Button { width: parent.width; text: qsTrId("close"); onClicked: root.close() }
    }
}
