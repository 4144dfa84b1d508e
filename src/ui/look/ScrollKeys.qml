import QtQuick

/// Lets the keys move what scrolls, and shows that they do: `Keys.forwardTo: ScrollKeys { view: root }`. Whatever has the focus in it
/// comes first.
Item {
    id: root

    required property Flickable view
    readonly property Item focusItem: view.Window.activeFocusItem
    readonly property bool reading: view.activeFocus && (focusItem === view || !focusItem.activeFocusOnTab) ///< no control in it has the focus
    readonly property int step: (view as ItemView)?.keyNavigationEnabled ? 0 : 64 ///< a list goes from row to row by itself

    function stepOf(key: int): real {
        switch (key) {
        case Qt.Key_PageDown: return 0.9 * root.view.height
        case Qt.Key_PageUp: return -0.9 * root.view.height
        case Qt.Key_Down: return root.reading ? root.step : 0
        case Qt.Key_Up: return root.reading ? -root.step : 0
        case Qt.Key_Space: return root.reading ? 0.9 * root.view.height : 0
        case Qt.Key_Home: return root.reading ? -Infinity : 0
        case Qt.Key_End: return root.reading ? Infinity : 0
        }
        return 0
    }

    parent: view
    anchors.fill: parent
    z: 1
    Keys.onPressed: event => {
        const view = root.view, top = view.originY - view.topMargin
        const bottom = Math.max(top, view.originY + view.contentHeight + view.bottomMargin - view.height)
        const place = Math.max(top, Math.min(bottom, view.contentY + root.stepOf(event.key)))
        event.accepted = place !== view.contentY
        view.contentY = place
    }

    Rectangle { visible: root.reading && root.view.activeFocusOnTab; anchors.fill: parent; radius: Theme.controlRadius; color: "transparent"; border { width: 2; color: Theme.primary } }
}
