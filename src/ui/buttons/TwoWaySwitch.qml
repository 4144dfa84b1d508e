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
    property color noTone: Theme.soft ///< `Theme.bad` where what is off does no work any more

    function choose(yes: bool) {
        if (root.checked === yes)
            return
        root.toggle()
        root.toggled()
    }

    component Half: ChoiceSegment {
        id: half

        width: Math.floor((root.width + 1) / 2)
        height: parent.height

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

        Half { id: yesHalf; text: root.yesText; chosen: root.checked; tone: Theme.good }
        Half { text: root.noText; chosen: !root.checked; tone: root.noTone }
    }
}
