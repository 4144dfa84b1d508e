import QtQuick
import QtQuick.Templates as T

/// Lets Enter press a button as the space bar does: `Keys.forwardTo: PressOnEnter { button: root }`.
Item {
    id: root

    required property T.AbstractButton button

    function press() {
        if (root.button.checkable && !(root.button.checked && root.button.autoExclusive)) { // one of several stays chosen
            root.button.toggle()
            root.button.toggled()
        }
        root.button.clicked()
    }

    Keys.onReturnPressed: root.press()
    Keys.onEnterPressed: root.press()
}
