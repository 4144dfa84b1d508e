import QtQuick
import QtQuick.Templates as T

/// What all buttons have in common. A double click presses one once: many people click everything twice.
T.AbstractButton {
    id: root

    icon.color: Theme.ink
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }
    onDoubleClicked: {} // while nobody follows it, the second click is one more
}
