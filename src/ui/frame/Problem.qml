import QtQuick
import Talvoro.Ui

/// Why something did not work, below what was tried.
Item {
    id: root

    property string text

    implicitHeight: Math.max(20, label.height)

    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        visible: root.text !== ""
        spacing: 6

        Icon { id: mark; name: "warning-circle"; size: 18; color: Theme.bad }
        Label {
            id: label

            width: Math.min(implicitWidth, root.width - mark.width - parent.spacing)
            text: root.text
            wrapMode: Text.Wrap
            color: Theme.bad
            Accessible.role: Accessible.AlertMessage
        }
    }
}
