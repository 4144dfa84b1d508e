import QtQuick
import QtQuick.Templates as T

/// The ground of a record that stands in its list as a card of its own.
Rectangle {
    id: root

    required property T.ItemDelegate control
    property bool selected: false
    property bool reachedByKeys: false
    property bool marked: false ///< something about it waits

    radius: Theme.controlRadius
    color: control.hovered || marked ? Theme.tint : Theme.sheet
    border { width: selected ? 2 : 1; color: selected || marked ? Theme.primary : Theme.rule }

    Behavior on color { enabled: root.control.visible; ColorAnimation { duration: Theme.calm } } // not from the record that was here before
    FocusRing { control: root.control; visible: root.reachedByKeys; gap: -6; radius: parent.radius }
}
