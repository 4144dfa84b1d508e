import QtQuick
import Talvoro.Catalogue
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// The catalogue: finding items, and all that can be done with them.
Page {
    id: root

    readonly property RecordList list: Session.lists.items
    readonly property var chosen: list.selection.ids
    readonly property var filter: browser.look.filter
    /// The deleted ones among those chosen. In a view of both, nobody chooses more than a few of them one by one.
    readonly property var deleted: filter.deletedStatus === "deleted" ? chosen : filter.deletedStatus === "undeleted" || chosen.length > 100 ? [] : chosen.filter(id => !!root.list.record(id).deletedAt)
    readonly property bool narrow: width < 900 ///< no room for buttons of one width
    readonly property real longWidth: narrow ? 95 : tools.buttonWidth ///< of buttons with two words
    readonly property string openGroup: browser.inGroups ? browser.openGroup : ""

    /// Where the user is, else the new one would be out of sight.
    function addGroup() {
        const groups = Session.lists.itemGroups
        Forms.open(groups, "", group => root.tellOf(group), root.openGroup === "" ? {} : { parent: groups.record(root.openGroup) })
    }
    /// Else whoever doesn't see the group adds it again.
    function tellOf(group: var) {
        const place = group.parent?.id ?? ""
        if (browser.inGroups && browser.openGroup === place)
            return
        const show = () => {
            browser.bar.searchText = ""
            browser.look.viewType = "group"
            Session.lists.itemGroups.openId = place
        }
        Messages.showSuccessToast(Translator.filled(qsTrId("group {name} was added"), { name: group.title }), { text: qsTrId("group view"), icon: "folders", action: show })
    }

    title: qsTrId("items")
    actions: ListActions {
        id: tools

        list: root.list
        addText: qsTrId("add item")
        buttonWidth: root.narrow ? 72 : Math.min(112, Math.floor((root.width - 216) / 7)) // the menu button and the title have to stand beside them
        editable: list.canEdit && root.chosen.length === 1 && root.deleted.length === 0
        deletable: list.canDelete && root.chosen.length > 0 && root.deleted.length === 0
        behindAdd: ToolButton { width: root.longWidth; text: qsTrId("addGroup"); icon.name: "folder-plus"; enabled: Session.lists.itemGroups.canAdd; onClicked: root.addGroup() }

        ToolButton {
            width: tools.buttonWidth
            visible: root.deleted.length > 0 && root.deleted.length === root.chosen.length
            text: qsTrId("restore")
            icon.name: "clock-counter-clockwise"
            enabled: root.list.canDelete
            onClicked: Session.lists.items.restore(root.chosen)
        }
        ToolButton {
            width: root.longWidth
            text: qsTrId("print barcode")
            icon.name: "barcode"
            enabled: Session.rights.canPrintBarcode && root.chosen.length === 1 && root.deleted.length === 0
            onClicked: Forms.show("Printing/ItemLabelDialog", { item: root.list.record(root.chosen[0]) })
        }
        ToolButton { width: tools.buttonWidth; visible: Session.rights.canImportAndExport; text: qsTrId("Import"); icon.name: "download-simple"; onClicked: exchange.importItems() }
        ToolButton { width: tools.buttonWidth; visible: Session.rights.canImportAndExport; text: qsTrId("Export"); icon.name: "upload-simple"; onClicked: exchange.exportItems() }
    }
    onOpenGroupChanged: Session.lists.items.groupForNew = root.openGroup

    ItemsBrowser {
        id: browser

        anchors.fill: parent
        focus: visible
        place: "ItemsPage"
        editing: true
        groupsEditable: true
        onEdited: id => tools.edit(id)
        Keys.onDeletePressed: tools.remove()
    }
    ItemsExchange { id: exchange }
    Connections {
        target: root.list

        function onAdded(ids: var) { browser.show(ids[0]) }
    }
}
