import QtQuick

/// Knows whether the user is busy with something above the page, like a form.
QtObject {
    id: root

    required property Item overlay ///< the window's
    readonly property Item focusItem: overlay?.Window.activeFocusItem ?? null
    readonly property bool busy: {
        let item = root.focusItem
        while (item && item !== root.overlay)
            item = item.parent
        return item !== null
    }
}
