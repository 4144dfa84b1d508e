pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Catalogue
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// The groups that lie in the open one, and the way out of it, above the items that lie there.
FocusScope {
    id: root

    required property ItemsLook look
    required property GridView grid ///< of the items
    property bool editable: false

    readonly property var list: Session.lists.itemGroups
    readonly property string openId: list.openId
    readonly property int columns: Math.max(1, Math.floor(width / (grid?.cellWidth ?? width)))
    readonly property int first: openId === "" ? 0 : 1 ///< place of the first group
    property int _current: 0

    function tileAt(place: int): Item {
        const tile = place < root.first ? back : groups.itemAt(place - root.first)
        return tile as Item
    }
    function stand(place: int) {
        root._current = Math.max(0, Math.min(groups.count + root.first - 1, place))
        root.tileAt(root._current)?.forceActiveFocus(Qt.TabFocusReason)
    }
    function enterItems() {
        if (root.grid.count === 0)
            return
        root.grid.currentIndex = 0
        root.grid.currentItem.forceActiveFocus(Qt.TabFocusReason)
    }
    function open(id: string) {
        const moved = root.activeFocus
        root.list.openId = id
        if (moved)
            root.stand(0)
    }

    implicitHeight: flow.height
    Component.onCompleted: if (!root.list.loaded && !root.list.loading) root.list.load()
    onActiveFocusChanged: if (root.activeFocus && !root.tileAt(root._current)?.activeFocus) root.stand(root._current)
    Keys.onLeftPressed: root.stand(root._current + (LayoutMirroring.enabled ? 1 : -1))
    Keys.onRightPressed: root.stand(root._current + (LayoutMirroring.enabled ? -1 : 1))
    Keys.onDownPressed: root._current + root.columns < groups.count + root.first ? root.stand(root._current + root.columns) : root.enterItems()
    Keys.onUpPressed: event => {
        event.accepted = root._current >= root.columns
        if (event.accepted)
            root.stand(root._current - root.columns)
    }

    component Tile: GroupTile {
        width: root.grid?.cellWidth ?? 0
        height: root.grid?.cellHeight ?? 0
        raised: root.look.place === "POSPage"
    }

    RecordFilter {
        id: filter

        readonly property var items: root.look.filter ///< which of them the user wants to see

        list: root.list
        where: ({ parentId: root.openId, deletedAt: ({ undeleted: null, deleted: { from: null }, notSpecified: [] })[items.deletedStatus] })
    }
    Flow {
        id: flow

        width: parent.width

        Tile {
            id: back

            visible: root.first > 0
            text: qsTrId("back")
            symbol: LayoutMirroring.enabled ? "arrow-right" : "arrow-left"
            colour: Colours.toNumber(Theme.primary)
            onClicked: root.open(root.list.above(root.openId))
        }
        Repeater {
            id: groups

            model: filter
            delegate: Tile {
                id: group

                required property var model
                required property int index

                text: model.title
                path: root.look.groupPictures ? model.image ?? "" : ""
                colour: model.color
                pictured: model.image ? root.look.groupPictures : root.look.groupIcons
                deleted: !!model.deletedAt
                editable: root.editable && (root.list.canEdit || root.list.canDelete)
                onClicked: root.open(group.model.id)
                onMenuAsked: button => {
                    menu.group = { id: group.model.id, deleted: group.deleted }
                    menu.openAt(button)
                }
            }
        }
    }
    Menu { // one for all: there may be hundreds of groups
        id: menu

        property var group: ({})

        entries: {
            const id = menu.group.id
            const entries = []
            if (root.list.canEdit)
                entries.push({ text: qsTrId("edit"), icon: "pencil-simple", choose: () => Forms.open(root.list, id, null) })
            if (root.list.canDelete && !menu.group.deleted)
                entries.push({ text: qsTrId("delete"), icon: "trash", choose: () => root.list.planRemoval([id]) })
            return entries
        }
    }
}
