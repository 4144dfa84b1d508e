import QtQuick
import QtQuick.Templates as T

/// Scrolls what is too high for its place, and follows the keyboard: the item with the focus is always in view.
Flickable {
    id: root

    /// What it shows, for an area that has to be read: the keys reach it where there is more than one sees, and screen readers hear all of it.
    property string name
    readonly property Item focusItem: Window.activeFocusItem

    function show(item: Item, part: rect) {
        const top = item.mapToItem(root.contentItem, 0, part.y).y
        const bottom = top + part.height
        const spare = (root.height - part.height) / 2
        const margin = Math.min(24, spare)
        const above = Math.min(48, spare) // where a field has its title
        if (top - above < root.contentY)
            root.contentY = Math.max(0, top - above)
        else if (bottom + margin > root.contentY + root.height)
            root.contentY = Math.max(0, Math.min(root.contentHeight - root.height, bottom + margin - root.height))
    }

    clip: true
    boundsBehavior: Flickable.StopAtBounds
    activeFocusOnTab: name !== "" && contentHeight > height
    Accessible.role: Accessible.Pane
    Accessible.name: name
    Accessible.ignored: name === ""
    Keys.forwardTo: ScrollKeys { view: root }
    T.ScrollBar.vertical: ScrollBar {}

    MouseArea { // a press on nothing ends typing into a field
        width: root.width
        height: Math.max(root.height, root.contentHeight)
        onPressed: if (root.focusItem as TextInput || root.focusItem as TextEdit) root.forceActiveFocus()
    }

    onFocusItemChanged: {
        for (let item = root.focusItem; item; item = item.parent) {
            if (item === root.contentItem) {
                root.show(root.focusItem, Qt.rect(0, 0, root.focusItem.width, Math.min(root.focusItem.height, root.height)))
                return
            }
        }
    }
}
