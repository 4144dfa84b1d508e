import QtQuick
import QtQuick.Templates as T

/// One thing to tick, as wide as its row. Bind `checked` and follow `toggled`.
T.CheckBox {
    id: root

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 20 + 12 + label.implicitWidth + 24
    implicitHeight: Theme.controlHeight
    font.pixelSize: Theme.textSize
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }

    background: Item {
        HoverFace { control: root; anchors.fill: parent; radius: Theme.controlRadius }
        FocusRing { control: root; gap: -2 }
    }
    contentItem: Item {
        Rectangle {
            id: box

            anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter }
            width: 20
            height: 20
            radius: Theme.controlRadius
            color: !root.enabled ? Theme.sunk : root.checked ? Theme.primary : Theme.sheet
            border { width: root.checked && root.enabled ? 0 : 1; color: root.enabled ? Theme.edge : Theme.rule }

            Icon { visible: root.checked; anchors.centerIn: parent; name: "check"; style: "bold"; size: 14; color: root.enabled ? Theme.primaryInk : Theme.soft }
        }
        Label {
            id: label

            anchors { left: box.right; leftMargin: 12; right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter }
            text: root.text
            font: root.font
            color: root.enabled ? Theme.ink : Theme.soft
            Accessible.ignored: true
        }
    }
}
