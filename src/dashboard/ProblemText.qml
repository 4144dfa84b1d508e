import QtQuick
import Talvoro.Ui

/// Why there is nothing to show. A click shows it in full.
ButtonBase {
    id: root

    implicitWidth: label.implicitWidth
    implicitHeight: 28
    onClicked: Messages.showMessageDialog(root.text)

    background: FocusRing { control: root; gap: -2 }
    contentItem: Label { id: label; text: root.text; color: Theme.bad; Accessible.ignored: true }

    HoverHandler { cursorShape: Qt.PointingHandCursor }
}
