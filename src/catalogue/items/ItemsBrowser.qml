pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Catalogue
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// The items, to be chosen, as every place shows them that has any:
///
///     ItemsBrowser { place: "POSPage"; onPicked: item => bill.add(item) }
///
/// What the user has chosen to see is kept for each place: "POSPage", "AddEditDocument", "InventoriesPage", "PricesPage", "ItemsPage",
/// "ItemsField". By `where` the place itself narrows that: `hideServices`, `onlySalable`, `priceLists`, the `inventory` of the stock. A
/// scanned code is picked whatever has the focus on the page.
RecordsView {
    id: root

    property alias place: look.place
    property bool selecting: true      ///< a picked item is selected, or no longer
    property bool editing: false       ///< a double click tells of an item by `edited`; else it picks once more
    property bool infoOffered: false   ///< told by `infoClicked`
    property bool groupsEditable: false
    /// A record; one from the label of a scale has a `quantity` or a `totalPrice`. What was scanned has the number that the `scanner`
    /// told when it began to look for it, else 0.
    signal picked(item: var, scan: int)
    signal edited(id: string)
    signal infoClicked(item: var)

    readonly property alias scanner: scanner
    readonly property ItemsLook look: ItemsLook { id: look }
    readonly property bool inGroups: viewType === "group" && records.searchText === ""
    readonly property string openGroup: Session.lists.itemGroups.openId
    property string _submitted ///< the last search that Enter has ended
    property string _scanned   ///< the last code

    function pick(item: var, scan: int) {
        SoundCues.play(SoundCues.Info)
        if (root.place === "AddEditDocument")
            item.editOnSelection = true
        root.picked(item, scan)
    }
    function submit(text: string, whole: string) {
        root._submitted = text
        root.bar.selectSearch()
        scanner.submit(text, whole)
    }
    /// As if it had been typed and submitted. It leaves the search when its item was put into something: the goods stay in view.
    function scan(code: string, whole: string) {
        root._scanned = code
        root.bar.searchText = code
        root.submit(code, whole)
    }

    list: Session.lists.items
    selection: !selecting ? null : place === "ItemsPage" ? list.selection : ownSelection
    several: place === "ItemsPage" || place === "ItemsField"
    viewTypes: place === "ItemsField" ? ["list", "grid"] : ["list", "grid", "group", "table"]
    viewType: look.viewType
    filters: Object.assign({}, look.where, inGroups ? (openGroup ? { groups: [openGroup] } : { groups: [], withoutGroup: true }) : {})
    records.onlyFound: true // who looks for some must not delete them all
    searchDelay: 300
    submits: true
    row: ItemRow {
        id: row

        look: root.look
        infoOffered: root.infoOffered
        onInfoClicked: root.infoClicked(root.list.record(model.id))
        onMenuAsked: place => menu.show(row, place, model.id, text)
    }
    cell: ItemTile {
        id: tile

        look: root.look
        infoOffered: root.infoOffered
        onInfoClicked: root.infoClicked(root.list.record(model.id))
        onMenuAsked: place => menu.show(tile, place, model.id, text)
    }
    gridHead: inGroups ? groups : null
    leastCellHeight: 160 + 25 * (Number(look.costPrice) + Number(look.salePrice) + Number(look.totalCost) + Number(look.totalSale)) // room for a picture
    bar.filtersOffered: true
    bar.filtered: look.filtered
    bar.preferencesOffered: true
    bar.tail: IconButton { visible: root.table !== null; size: Theme.rowHeight; icon.name: "table"; text: qsTrId("Show Columns"); onClicked: root.table.chooseColumns() }
    onFiltersClicked: Forms.show("Catalogue/ItemsFilterForm", { filters: look.filter, statesOffered: look.statesOffered }, filter => {
        root.bar.searchText = ""
        look.filter = filter
    })
    onViewTypeChosen: type => look.viewType = type
    onChosen: id => root.pick(root.list.record(id), 0)
    onOpened: id => root.editing ? root.edited(id) : root.pick(root.list.record(id), 0)
    onSubmitted: text => root.submit(text, "")

    Rectangle { // as white as the grounds of many pictures; the tiles of a grid have their own
        z: -1
        visible: root.viewType === "list" || root.viewType === "table"
        anchors.fill: parent
        color: Theme.sheet
    }
    Menu {
        id: menu

        property string itemId
        property string itemName

        function show(item: Item, place: point, id: string, name: string) {
            menu.itemId = id
            menu.itemName = name
            if (menu.entries.length > 0)
                menu.openAtPointer(item, place)
        }

        entries: {
            const name = { name: menu.itemName }, id = menu.itemId
            const entries = []
            if (Session.lists.shortages.canAdd)
                entries.push({ text: Translator.filled(qsTrId("Add To Shortages"), { item: menu.itemName }), icon: "warning", choose: () => Session.lists.shortages.addItem(menu.itemName) })
            if (root.list.canDelete)
                entries.unshift({ text: Translator.filled(qsTrId("delete {name}"), name), icon: "trash", choose: () => root.list.planRemoval([id]) })
            if (root.list.canEdit)
                entries.unshift({ text: Translator.filled(qsTrId("edit {name}"), name), icon: "pencil-simple", choose: () => Forms.open(root.list, id, null) })
            return entries
        }
    }
    Component { id: groups; GroupTiles { grid: root.view as GridView; look: root.look; editable: root.groupsEditable } }
    Selection { id: ownSelection; list: root.list }
    ItemScanner {
        id: scanner

        where: Object.assign({}, look.where, root.where)
        onFound: (item, scan) => {
            if (root.selecting)
                root.several ? root.selection.toggleSelection(item.id) : root.selection.toggleSingleSelection(item.id)
            root.pick(item, scan)
            const isWeighed = (item.quantity ?? item.totalPrice ?? null) !== null
            const isCode = root._submitted === root._scanned || item.codes?.includes(root._submitted)
            const isPut = isCode && (root.place === "POSPage" || root.place === "AddEditDocument")
            if ((isWeighed || isPut) && root.bar.searchText === root._submitted) // the label of a scale fits no item, and the list would say that none was found
                root.bar.searchText = ""
        }
        onSeveral: text => {
            root.search()
            root.enterRows()
        }
        onUnknown: text => Messages.showErrorToast(Translator.filled(qsTrId("no item found for {text}"), { text: text }))
    }
    Connections {
        target: root.bar

        function onPreferencesClicked() {
            const offers = { preferences: look.preferences, viewTypes: root.bar.offeredViewTypes, pricesOffered: look.pricesOffered, totalsOffered: look.totalsOffered }
            Forms.show("Catalogue/ItemsPreferencesForm", offers, preferences => look.preferences = preferences)
        }
    }
    Connections {
        target: root.table as ItemsTable

        function onInfoClicked(id: string) { root.infoClicked(root.list.record(id)) }
    }
    Binding { target: root.table as ItemsTable; property: "atTill"; value: root.place === "POSPage"; when: root.table !== null }
    Binding { target: root.table as ItemsTable; property: "infoOffered"; value: root.infoOffered; when: root.table !== null }
    ScanTarget { view: root; onScanned: (code, whole) => root.scan(code, whole); onTyped: root.bar.focusSearch() }
}
