import QtQuick
import QtQuick.Templates as T

/// Sets a value by moving a handle. `valueText` says the value in words, like "80%".
T.Slider {
    id: root

    property string name
    property string valueText

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 240
    implicitHeight: Theme.rowHeight
    leftPadding: 10 + (mirrored && valueText !== "" ? 56 : 0)
    rightPadding: 10 + (!mirrored && valueText !== "" ? 56 : 0)
    hoverEnabled: true
    Accessible.name: name !== "" ? name : (parent as SectionSlot)?.title ?? ""
    Accessible.description: valueText

    background: Item {
        Rectangle {
            x: root.leftPadding
            width: root.availableWidth
            height: 4
            radius: 2
            anchors.verticalCenter: parent.verticalCenter
            color: Theme.rule

            Rectangle {
                anchors.left: parent.left
                width: root.position * parent.width
                height: parent.height
                radius: 2
                color: root.enabled ? Theme.primary : Theme.soft
            }
        }
        Label {
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            width: 52
            text: root.valueText
            horizontalAlignment: Text.AlignRight
            color: root.enabled ? Theme.ink : Theme.soft
            Accessible.ignored: true
        }
    }
    handle: Rectangle {
        x: root.leftPadding + root.visualPosition * (root.availableWidth - width)
        y: (root.height - height) / 2
        implicitWidth: 20
        implicitHeight: 20
        radius: 10
        color: root.enabled ? Theme.primary : Theme.soft
        border { width: 2; color: Theme.sheet }

        Rectangle { // the ring of the keyboard, or the glow of the pointer
            anchors { fill: parent; margins: -4 }
            radius: 14
            color: root.visualFocus ? "transparent" : Qt.alpha(Theme.primary, root.pressed ? 0.18 : root.hovered ? 0.08 : 0)
            border { width: root.visualFocus ? 2 : 0; color: Theme.primary }
        }
    }
}
