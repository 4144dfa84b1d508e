import QtQuick
import QtQuick.Templates as T

/// An entry of a `Menu`. The checked one is bold and marked.
T.MenuItem {
    id: root

    implicitWidth: 12 + 20 + 12 + label.implicitWidth + 12 + 18 + 12
    implicitHeight: visible ? Theme.rowHeight : 0
    hoverEnabled: true
    font { family: Theme.fontFamily; pixelSize: Theme.controlSize; weight: checked ? Font.Bold : Font.Normal }
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }

    background: Rectangle {
        radius: Theme.controlRadius
        color: Qt.alpha(Theme.primary, root.down ? 0.18 : root.highlighted ? 0.08 : 0)
        border { width: root.visualFocus ? 2 : 0; color: Theme.primary }
    }
    contentItem: Item {
        Icon { id: picture; anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter } name: root.icon.name; color: root.enabled ? Theme.primary : Theme.soft }
        Label {
            id: label

            anchors { left: picture.right; leftMargin: 12; right: mark.left; rightMargin: 12; verticalCenter: parent.verticalCenter }
            text: root.text
            font: root.font
            color: !root.enabled ? Theme.soft : root.checked ? Theme.primary : Theme.ink
            Accessible.ignored: true
        }
        Icon { id: mark; visible: root.checked; anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter } name: "check"; size: 18; color: Theme.primary }
    }
}
