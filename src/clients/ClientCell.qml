import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// A client as a tile. Pickers show him without what can be done to him.
RecordCell {
    id: root

    readonly property bool onPage: rows?.selection === Session.lists.clients.selection

    below: Column {
        spacing: 8

        ClientBalance { anchors.horizontalCenter: parent.horizontalCenter; client: root.model; selected: root.selected }
        PayClientButton { visible: root.onPage && offered; anchors.horizontalCenter: parent.horizontalCenter; client: root.model; selected: root.selected }
    }

    Avatar {
        parent: root.contentItem
        visible: root.onPage
        anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: 12 }
        width: 48
        height: 48
        name: root.model.name ?? ""
        picture: Files.urlOf(root.model.profileImage ?? "")
        ground: root.selected ? Theme.primary : Theme.sunk
    }
    ClientMenuButton {
        parent: root.contentItem
        visible: root.onPage && offered
        anchors { right: parent.right; top: parent.top; margins: 4 }
        client: root.model
        icon.color: root.selected ? Theme.primaryInk : Theme.ink
    }
}
