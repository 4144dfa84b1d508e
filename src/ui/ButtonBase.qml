import QtQuick
import QtQuick.Templates as T

/// What everything that can be pressed has in common. Enter presses it like the space bar.
T.AbstractButton {
    id: root

    function pressByKey(event: KeyEvent) {
        if (event.isAutoRepeat)
            return
        if (root.checkable) {
            root.toggle()
            root.toggled()
        }
        root.clicked()
    }

    focusPolicy: Qt.StrongFocus
    hoverEnabled: true
    font.family: Theme.fontFamily
    font.pixelSize: Theme.controlSize
    icon.color: Theme.ink
    Accessible.name: text
    Keys.onReturnPressed: event => root.pressByKey(event)
    Keys.onEnterPressed: event => root.pressByKey(event)
}
