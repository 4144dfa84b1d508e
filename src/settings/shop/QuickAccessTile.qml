import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A section that can be put into the side menu. Bind `checked` and follow `toggled`.
T.CheckBox {
    id: root

    implicitWidth: 300
    implicitHeight: 56
    font { pixelSize: Theme.controlSize; weight: checked ? Font.Bold : Font.Medium }
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }

    background: Rectangle {
        radius: Theme.cardRadius
        color: root.checked ? Theme.tint : Theme.clear
        border { width: root.checked ? 1.5 : 1; color: root.checked ? Theme.primary : Theme.rule }

        Behavior on color { ColorAnimation { duration: Theme.calm } }
        HoverFace { control: root; anchors.fill: parent; radius: parent.radius }
        FocusRing { control: root; radius: Theme.cardRadius + 4 }
    }
    contentItem: Item {
        Item {
            id: mark

            anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter }
            width: 20
            height: 20

            Icon { visible: root.checked; name: "check-circle"; color: Theme.primary }
            Rectangle { visible: !root.checked; anchors { fill: parent; margins: 2 } radius: 8; color: "transparent"; border { width: 1; color: Theme.soft } }
        }
        Label { anchors { left: mark.right; leftMargin: 12; right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter } text: root.text; wrapMode: Text.Wrap; font: root.font; Accessible.ignored: true }
    }
}
