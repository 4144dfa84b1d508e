import QtQuick
import QtQuick.Templates as T

/// What all buttons have in common.
T.AbstractButton {
    id: root

    icon.color: Theme.ink
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }
}
