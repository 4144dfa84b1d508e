import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// A client as a tile. Pickers show him without what can be done to him.
RecordCell {
    id: root

    readonly property bool onPage: rows?.selection === Session.lists.clients.selection

    readonly property bool small: onPage && height < 200 ///< has no room for a picture above the name

    bottomPadding: small ? 62 : 6
    below: ClientBalance { client: root.model; selected: root.selected }

    PayClientButton {
        visible: root.onPage && offered
        anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: root.small ? 10 : 14 }
        row: root
        client: root.model
    }
    Avatar {
        parent: root.contentItem
        visible: root.onPage && !root.small
        anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: 12 }
        width: 48
        height: 48
        name: root.model.name ?? ""
        picture: Files.urlOf(root.model.profileImage ?? "")
        selected: root.selected
        ground: selected ? Theme.primary : Theme.sunk
    }
    ClientMenuButton {
        parent: root.contentItem
        visible: root.onPage && offered
        anchors { right: parent.right; top: parent.top; margins: 4 }
        client: root.model
        icon.color: root.selected ? Theme.primaryInk : Theme.ink
    }
}
