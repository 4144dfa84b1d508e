pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// A place in the spine. The current one is cut out of it in the page's colour, so that entry and page are one piece.
T.ItemDelegate {
    id: root

    property int badge: 0
    property bool current: false
    property bool narrow: false ///< for the column of the settings
    /// `visualFocus` leaves out what the arrow keys of a list do.
    readonly property bool reachedByKeys: activeFocus && focusReason !== Qt.MouseFocusReason

    implicitWidth: Theme.menuWidth
    implicitHeight: Theme.rowHeight
    clip: true
    font { pixelSize: narrow ? Theme.controlSize : Theme.textSize; weight: current ? Font.Bold : Font.Normal }
    icon { width: 20; color: current ? Theme.primary : Theme.spineSoft }
    focusPolicy: Qt.StrongFocus
    Accessible.name: text
    Accessible.selected: current
    Keys.forwardTo: PressOnEnter { button: root }

    background: Item {
        Rectangle {
            anchors { fill: parent; leftMargin: root.narrow ? 6 : 12; rightMargin: root.current ? -12 : 12; topMargin: root.current ? 4 : 2; bottomMargin: root.current ? 4 : 2 }
            radius: Theme.cardRadius
            color: root.current ? Theme.ground : "white"
            opacity: root.current ? 1 : root.down ? 0.16 : root.hovered ? 0.08 : 0
        }
        component HollowCorner: Item { // where the entry flows into the page
            id: corner

            property bool below

            visible: root.current
            anchors.right: parent.right
            y: below ? parent.height - height : 0
            width: 4
            height: 4
            clip: true

            Rectangle { anchors.fill: parent; color: Theme.ground }
            Rectangle { anchors.right: parent.right; y: corner.below ? 0 : -4; width: 8; height: 8; radius: 4; color: Theme.spine }
        }
        HollowCorner {}
        HollowCorner { below: true }
        FocusRing {
            control: root
            visible: root.reachedByKeys
            anchors { leftMargin: root.narrow ? 6 : 12; rightMargin: 12; topMargin: root.current ? 6 : 2; bottomMargin: root.current ? 6 : 2 }
            radius: Theme.cardRadius
            border.color: root.current ? Theme.primary : Theme.spineInk
        }
    }
    contentItem: Item {
        Icon {
            id: picture

            anchors { left: parent.left; leftMargin: root.narrow ? 20 : 28; verticalCenter: parent.verticalCenter }
            name: root.icon.name
            style: root.current ? "fill" : "regular"
            size: root.icon.width
            color: root.icon.color
        }
        Label {
            anchors { left: picture.right; leftMargin: root.narrow ? 10 : 14; right: parent.right; rightMargin: root.badge > 0 ? 44 : 16; verticalCenter: parent.verticalCenter }
            text: root.text
            wrapMode: Text.Wrap // the current one is bold, and wider
            maximumLineCount: 2
            font: root.font
            color: root.current ? Theme.ink : root.enabled ? Theme.spineInk : Theme.spineSoft
            Accessible.ignored: true
        }
        Badge { visible: root.badge > 0; text: root.badge; color: "#E57373"; anchors { right: parent.right; rightMargin: root.narrow ? 12 : 24; verticalCenter: parent.verticalCenter } }
    }
}
