pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What can be done to a client, from his row or tile.
IconButton {
    id: root

    required property var client ///< the row's `model`
    readonly property bool offered: Session.lists.clients.canEdit || Session.lists.clients.canDelete

    function entries(): var {
        const [list, id, name] = [Session.lists.clients, root.client.id, { name: root.client.name }]
        const entries = []
        if (list.canEdit)
            entries.push({ text: Translator.filled(qsTrId("edit {name}"), name), icon: "pencil-simple", choose: () => Forms.open(list, id) })
        if (list.canDelete)
            entries.push({ text: Translator.filled(qsTrId("delete {name}"), name), icon: "trash", choose: () => list.planRemoval([id]) })
        return entries
    }

    visible: offered
    icon.name: "dots-three-vertical"
    text: qsTrId("show_menu")
    onClicked: (menu.createObject(root, { entries: root.entries() }) as Menu).openAt(root)

    Component { id: menu; Menu { id: opened; onClosed: opened.destroy(1000) } } // what was chosen runs after the closing
}
