import QtQuick
import QtQuick.Templates as T

/// One thing to tick, as wide as its row. Bind `checked` and follow `toggled`. An icon stands at the end.
T.CheckBox {
    id: root

    property string note   ///< after the text, smaller
    property string detail ///< below it
    property color textColor: Theme.ink

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 20 + 12 + label.implicitWidth + 24
    implicitHeight: Math.max(Theme.controlHeight, texts.height + 16)
    font.pixelSize: Theme.textSize
    icon.color: Theme.soft
    Accessible.name: root.note === "" ? root.text : root.text + " " + root.note
    Accessible.description: root.detail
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
        Column {
            id: texts

            anchors { left: box.right; leftMargin: 12; right: parent.right; rightMargin: picture.visible ? 48 : 12; verticalCenter: parent.verticalCenter }
            spacing: 4

            Item {
                anchors { left: parent.left; right: parent.right }
                height: label.height

                Label {
                    id: label

                    anchors.left: parent.left
                    width: Math.min(implicitWidth, parent.width - (root.note === "" ? 0 : remark.implicitWidth + 8))
                    text: root.text
                    wrapMode: Text.Wrap
                    font: root.font
                    color: root.enabled ? root.textColor : Theme.soft
                    Accessible.ignored: true
                }
                Label { id: remark; anchors { left: label.right; leftMargin: 8; baseline: label.baseline } text: root.note; font.pixelSize: Theme.hintSize; color: Theme.soft; Accessible.ignored: true }
            }
            Label { visible: text !== ""; anchors { left: parent.left; right: parent.right } text: root.detail; wrapMode: Text.Wrap; color: Theme.soft; Accessible.ignored: true }
        }
        Icon { id: picture; visible: name !== ""; anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter } size: 24; name: root.icon.name; color: root.icon.color }
    }
}
