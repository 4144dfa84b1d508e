import QtQuick
import QtQuick.Templates as T

/// Darkens or tints what it lies on while the pointer is over the control, and more while it is pressed.
Rectangle {
    required property T.AbstractButton control

    color: Theme.primary
    opacity: control.down ? 0.18 : control.hovered && control.enabled ? 0.08 : 0

    Behavior on opacity { NumberAnimation { duration: Theme.quick } }
}
