import QtQuick
import Talvoro.Ui

/// Why there is nothing to work with, and what may help: to try again, or the buttons that a page adds.
Cover {
    id: root

    property string problem
    default property alias ways: ways.data
    signal retryClicked()

    contentWidth: 400
    Component.onCompleted: retry.forceActiveFocus(Qt.TabFocusReason)

    content: [
        Icon { anchors.horizontalCenter: parent.horizontalCenter; size: 40; style: "duotone"; name: "warning"; color: Theme.bad },
        Item { width: 1; height: 24 },
        Paragraph {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: root.problem
            Accessible.role: Accessible.AlertMessage
        },
        Item { width: 1; height: 32 },
        Button { id: retry; width: parent.width; kind: Button.Main; icon.name: "arrows-clockwise"; text: qsTrId("try again"); onClicked: root.retryClicked() },
        Item { width: 1; height: 12 },
        Column { id: ways; width: parent.width; spacing: 12 }
    ]
}
