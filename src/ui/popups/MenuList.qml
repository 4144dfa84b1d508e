pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// The entries of the side menu or of the settings. The arrow keys walk through them.
ListView {
    id: root

    /// Objects with `key`, `text` and `icon`. One with `enabled: false` can't be chosen.
    property var entries: []
    property var badges: ({}) ///< how many things wait, by the entry's key
    property string currentKey
    property bool narrow: false
    signal entryClicked(key: string)

    readonly property int place: entries.findIndex(entry => entry.key === root.currentKey)

    function walk(from: int, step: int) {
        let index = from + step
        while (root.entries[index]?.enabled === false)
            index += step
        if (index < 0 || index >= root.count)
            return
        root.currentIndex = index
        root.currentItem.forceActiveFocus(Qt.TabFocusReason)
    }

    /// To the next entry that begins with a letter, with or without the Arabic article.
    function walkTo(letter: string, from: int): bool {
        for (let step = 1; step <= root.count; ++step) {
            const index = (from + step) % root.count, name = root.entries[index].text.toLocaleLowerCase()
            if (root.entries[index].enabled !== false && (name.startsWith(letter) || name.startsWith("ال" + letter))) {
                root.walk(index - 1, 1)
                return true
            }
        }
        return false
    }

    clip: true
    Accessible.role: Accessible.List
    boundsBehavior: Flickable.StopAtBounds
    keyNavigationEnabled: false
    model: entries
    onPlaceChanged: root.currentIndex = root.place
    T.ScrollBar.vertical: ScrollBar { // beside the entries, of which the current one flows into the page
        implicitWidth: 6
        padding: 1
        color: Theme.spineSoft
        LayoutMirroring.enabled: !root.LayoutMirroring.enabled
    }
    delegate: MenuRow {
        required property var modelData
        required property int index

        width: ListView.view.width
        narrow: root.narrow
        text: modelData.text
        icon.name: modelData.icon
        badge: root.badges[modelData.key] ?? 0
        current: index === root.place
        enabled: modelData.enabled ?? true
        focusPolicy: index === Math.max(0, root.currentIndex) || activeFocus ? Qt.StrongFocus : Qt.ClickFocus // Tab stops once in the list
        onClicked: root.entryClicked(modelData.key)
        Keys.onUpPressed: root.walk(index, -1)
        Keys.onDownPressed: root.walk(index, 1)
        Keys.onPressed: event => {
            event.accepted = true
            if (event.key === Qt.Key_Home)
                root.walk(-1, 1)
            else if (event.key === Qt.Key_End)
                root.walk(root.count, -1)
            else
                event.accepted = event.text.trim() !== "" && root.walkTo(event.text.toLocaleLowerCase(), index)
        }
    }
}
