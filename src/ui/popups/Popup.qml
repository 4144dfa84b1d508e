import QtQuick
import QtQuick.Templates as T

/// A sheet that opens above the page. It lives in the window's overlay, outside the page's scale, and takes the scale
/// itself; sizes of the overlay are to be divided by `Theme.appScale`.
T.Popup {
    id: root

    /// Gets the focus at once: after the opening it would take it from where the user has gone meanwhile.
    property Item first: null
    /// Behind this the keys begin where nothing in the popup has asked for them.
    property Item start: contentItem

    property T.Control _opener: null ///< had the keyboard, and showed it
    readonly property Item _shield: FadingShield { popup: root }

    readonly property real windowWidth: (T.Overlay.overlay?.width ?? 0) / Theme.appScale
    readonly property real windowHeight: (T.Overlay.overlay?.height ?? 0) / Theme.appScale
    signal answered(answer: var) ///< to whoever has opened it by `Forms`

    function answer(answer: var) {
        root.answered(answer)
        root.close()
    }

    scale: Theme.appScale
    transformOrigin: T.Popup.TopLeft
    implicitWidth: contentItem.implicitWidth + leftPadding + rightPadding
    implicitHeight: 2 * Math.ceil((contentItem.implicitHeight + topPadding + bottomPadding) / 2) // even: in the middle of a window its lines stay sharp
    margins: 4
    focus: true
    font { family: Theme.fontFamily; pixelSize: Theme.controlSize }
    T.Overlay.modal: Rectangle { color: Theme.veil }
    Component.onCompleted: contentItem.parent.Accessible.ignored = true // else what it holds stands in a dialog without a name
    onAboutToShow: {
        const focused = T.Overlay.overlay?.Window.activeFocusItem as T.Control
        root._opener = focused?.visualFocus ? focused : null
    }
    onOpened: {
        const focused = contentItem.Window.activeFocusItem, control = focused as T.Control
        if (focused === contentItem || focused === contentItem.parent)
            root.start.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
        else if (root.activeFocus && control)
            control.focusReason = Qt.TabFocusReason // shows it
    }
    onClosed: if (root._opener?.activeFocus) root._opener.focusReason = Qt.TabFocusReason // what gets it back from a popup doesn't show it
    onVisibleChanged: if (visible) first?.forceActiveFocus(Qt.TabFocusReason)

    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.quick } }
    exit: Transition { NumberAnimation { property: "opacity"; from: 1; to: 0; duration: Theme.quick } }
    background: Item {
        Shadow {}
        Sheet { anchors.fill: parent; border { width: Theme.dark ? 1 : 0; color: Theme.rule } }
    }
}
