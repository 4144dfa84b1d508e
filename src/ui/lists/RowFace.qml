import QtQuick
import QtQuick.Templates as T

/// The ground of a row: whether it is selected, under the pointer or reached by the keys.
Item {
    id: root

    required property T.ItemDelegate control
    property bool selected: false
    property bool reachedByKeys: false
    property bool ruled: true ///< a hairline to the next row
    property int inset: 20    ///< of the hairline
    property color tint: Theme.tint ///< under the pointer
    property real lead: 0     ///< how much at the start stays white when it is selected, as the grounds of pictures are

    Rectangle {
        anchors { fill: parent; leftMargin: root.selected ? root.lead : 0; bottomMargin: root.ruled ? 1 : 0 }
        color: root.selected ? Theme.primary : root.control.hovered || root.control.highlighted ? root.tint : Theme.clear

        Behavior on color { enabled: root.control.visible; ColorAnimation { duration: Theme.calm } } // not from the record that was here before
        FocusRing { control: root.control; visible: root.reachedByKeys; gap: -5; radius: Theme.controlRadius; border.color: root.selected ? Theme.primaryInk : Theme.primary }
    }
    Rule { visible: root.ruled; anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: root.inset; rightMargin: root.inset } }
}
