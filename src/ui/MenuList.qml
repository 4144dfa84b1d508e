pragma ComponentBehavior: Bound

import QtQuick

/// The entries of the side menu or of the settings. The arrow keys walk through them.
ListView {
    id: root

    /// Objects with `key`, `text`, `icon` and, where something waits, `badge`.
    property var entries: []
    property string currentKey
    property bool narrow: false
    signal entryClicked(key: string)

    clip: true
    boundsBehavior: Flickable.StopAtBounds
    model: entries
    currentIndex: entries.findIndex(entry => entry.key === root.currentKey)
    delegate: MenuRow {
        required property var modelData

        width: ListView.view.width
        narrow: root.narrow
        text: modelData.text
        icon.name: modelData.icon
        badge: modelData.badge ?? 0
        current: modelData.key === root.currentKey
        onClicked: root.entryClicked(modelData.key)
    }
}
