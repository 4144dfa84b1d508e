import QtQuick
import QtQuick.Templates as T

/// What all buttons have in common. A double click presses one once: many people click everything twice.
T.AbstractButton {
    id: root

    property ViewRow _row: null ///< that it stands in

    icon.color: Theme.ink
    focusPolicy: !_row || _row.tabStop || activeFocus ? Qt.StrongFocus : Qt.ClickFocus
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }
    Component.onCompleted: {
        for (let item = root.parent; item && !root._row; item = item.parent)
            root._row = item as ViewRow
    }
    onDoubleClicked: {} // while nobody follows it, the second click is one more
}
