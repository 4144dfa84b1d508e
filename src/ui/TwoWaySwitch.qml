pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// Two named states side by side. Colour, mark and weight all say which one holds.
///
/// Bind `checked` and follow `toggled`. The arrow keys choose a side, the space bar and Enter change it.
T.CheckBox {
    id: root

    property string yesText
    property string noText

    function choose(yes: bool) {
        if (root.checked === yes)
            return
        root.toggle()
        root.toggled()
    }

    component Half: Rectangle {
        id: half

        property string text
        property bool chosen
        property color tone
        property string mark

        width: Math.floor((root.width + 1) / 2)
        height: parent.height
        radius: Theme.controlRadius
        color: !root.enabled ? Theme.sunk : chosen ? Qt.tint(Theme.sheet, Theme.alpha(tone, 0.08)) : Theme.sheet
        border { width: 1; color: chosen && root.enabled ? tone : Theme.rule }
        z: chosen ? 1 : 0

        Row {
            anchors.centerIn: parent
            spacing: 8

            Icon { visible: half.chosen; name: half.mark; style: "bold"; size: 18; color: root.enabled ? half.tone : Theme.soft; anchors.verticalCenter: parent.verticalCenter }
            Label {
                width: Math.min(implicitWidth, half.width - 16 - (half.chosen ? 26 : 0))
                text: half.text
                font { pixelSize: Theme.textSize; weight: half.chosen ? Font.Bold : Font.Normal }
                color: half.chosen && root.enabled ? half.tone : Theme.soft
                anchors.verticalCenter: parent.verticalCenter
                Accessible.ignored: true
            }
        }
        Rectangle { anchors.fill: parent; radius: parent.radius; color: Theme.primary; opacity: pointer.pressed ? 0.18 : pointer.containsMouse ? 0.08 : 0 }
        MouseArea {
            id: pointer

            anchors.fill: parent
            hoverEnabled: root.enabled
            onClicked: {
                root.forceActiveFocus(Qt.MouseFocusReason)
                root.choose(half === yesHalf)
            }
        }
    }

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 240
    implicitHeight: Theme.rowHeight
    text: checked ? yesText : noText
    Accessible.name: (parent as SectionSlot)?.title || text
    Accessible.description: text
    Keys.forwardTo: PressOnEnter { button: root }
    Keys.onLeftPressed: root.choose(!root.mirrored)
    Keys.onRightPressed: root.choose(root.mirrored)

    background: Item { FocusRing { control: root } }
    contentItem: Row {
        spacing: -1

        Half { id: yesHalf; text: root.yesText; chosen: root.checked; tone: Theme.good; mark: "check" }
        Half { text: root.noText; chosen: !root.checked; tone: Theme.bad; mark: "x" }
    }
}
