pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Lists
import Talvoro.Ui

/// The records of a list with search and view options, as pages and pickers show them.
///
/// It begins in the search. From there the arrow keys lead to and through the records; the space bar selects, Enter opens and
/// Ctrl+A selects all.
FocusScope {
    id: root

    required property RecordList list
    property Selection selection: list.selection
    property alias several: filter.several ///< may be selected at a time
    property alias unusedToo: filter.unusedToo
    property alias where: filter.where     ///< values that shown records have, such as `({ isActive: true })`
    property alias filters: filter.filters ///< the same, as its user has chosen
    property string viewType: list.viewType
    property var viewTypes: list.kind.viewTypes
    property Component row: root.ownLook(list.kind.row) ?? plainRow
    property Component cell: root.ownLook(list.kind.cell) ?? plainCell
    property Component gridHead: null ///< what stands above the cells and moves with them
    property real leastCellHeight: 0
    property bool barNeeded: true ///< when there is nothing to search, too
    property alias bar: bar       ///< for filters, preferences and more controls
    property int searchDelay: 0   ///< ms after the last key, for what is searched long or fast
    property string emptyIcon     ///< above what stands in place of records
    property string emptyText: qsTrId(list.kind.emptyText)
    property string emptyNote     ///< below that
    property bool submits: false  ///< Enter in the search is told by `submitted` instead of leading to the records
    /// Whether its user is here. Each visit begins with an empty search; a page with tabs says that it lasts while they are changed.
    property bool visited: visible
    signal viewTypeChosen(viewType: string)
    signal filtersChosen(filters: var)
    signal filtersClicked()       ///< where the page has other filters than the kind's `filterForm`
    signal chosen(id: string)     ///< also when that ends its selection
    signal opened(id: string)
    signal missed(text: string)   ///< Enter after a search that has found nothing
    signal submitted(text: string)

    readonly property RecordTable table: place.item as RecordTable
    readonly property ItemView view: table ? table.view : place.item as ItemView
    readonly property Item head: ((view as RecordGrid)?.headerItem as ComponentLoader)?.item ?? null
    readonly property bool ownFilters: String(list.kind.filterForm) !== ""
    readonly property bool supported: viewTypes.includes(viewType)
    readonly property string loadError: filter.error
    readonly property bool narrowed: filter.searchText !== "" || bar.filtered
    /// Why no record is shown. "Nothing has been added" is only said where that is so.
    readonly property string emptyReason: !supported ? qsTrId("unsupported view type") + " (ViewType." + viewType + ")."
        : filter.searchText !== "" ? Translator.filled(qsTrId("nothing found for {text}"), { text: filter.searchText })
        : bar.filtered ? qsTrId("nothing fits the filters")
        : emptyText
    readonly property alias records: filter
    property Item _entering: null ///< from where the keys go to the rows as soon as these are there

    function ownLook(file: url): Component {
        const look = String(file) === "" ? null : Qt.createComponent(file, Component.PreferSynchronous, root)
        if (look?.status === Component.Error)
            console.error(look.errorString())
        return look
    }
    /// Whether a filter leaves something out: a value, a list or a period that isn't empty.
    function saysSomething(value: var): bool {
        if (value === null || value === undefined || value === "" || value.length === 0)
            return false
        return typeof value !== "object" || value instanceof Date || Object.values(value).some(part => root.saysSomething(part))
    }
    function narrow(filters: var) {
        root.filters = filters
        root.filtersChosen(filters)
    }
    /// Moves to a record, unless the search hides it.
    function show(id: string) { filter.goTo(id) }

    /// Opens the form of the record at a place, for whom may see and save it.
    function editAt(place: point) {
        const inView = root.mapToItem(root.view.contentItem, place)
        const id = filter.idAt(root.view.indexAt(inView.x, inView.y))
        if (id !== "" && root.list.canShow && String(root.list.kind.form) !== "")
            Forms.open(root.list, id, null)
    }

    /// What was searched and not found.
    function missing(): string { return filter.loaded && filter.count === 0 ? bar.searchText : "" }
    function enterRows() {
        if (pause.running)
            root.search()
        root._entering = filter.searching ? root.Window.activeFocusItem : null
        if (root._entering)
            return
        if (root.missing() !== "") {
            bar.selectSearch() // the next search comes in its place
            root.missed(root.missing())
            return
        }
        root.view?.forceLayout() // a search may just have changed them, and the keys must not reach those of before
        const first = root.head ?? place
        first.forceActiveFocus(Qt.TabFocusReason)
    }
    function leaveRows() {
        if (root.head && !root.head.activeFocus)
            root.head.forceActiveFocus(Qt.TabFocusReason)
        else
            bar.focusSearch()
    }

    function search() {
        pause.stop()
        filter.searchText = bar.searchText
    }
    function enter() {
        root._entering = null
        if (root.submits)
            root.submitted(bar.searchText)
        else
            root.enterRows()
    }

    /// At every visit, also when the page has stayed while others were shown. What was ticked in the last one is out of mind, and must not
    /// be deleted with what is ticked now. The one record that a page shows the details of stays.
    function begin() {
        if (root.several && root.selection === root.list.selection)
            root.selection.clearSelection()
        bar.searchText = ""
        bar.searchFocus = true
        if (!root.list.loading)
            root.list.load()
    }

    Component.onCompleted: root.begin()
    Component.onDestruction: if (root.view) root.view.model = null // else rows and tiles outlive what they are told by
    onVisitedChanged: {
        if (!root.visited)
            return
        root.begin()
        if (root.list.kind.beginsAtEnd)
            atEnd.restart() // something may have come meanwhile
    }
    onLoadErrorChanged: {
        if (root.visible && filter.loaded && root.loadError !== "") // the rows stay, so they don't say it
            Messages.showErrorToast(root.loadError)
    }

    ViewOptionsBar {
        id: bar

        visible: root.barNeeded || root.list.count > 0
        anchors { left: parent.left; right: parent.right; top: parent.top }
        selectAllOffered: root.several && filter.allChoosable
        viewTypes: root.viewTypes.length > 1 ? root.viewTypes : []
        viewType: root.viewType
        onSelectAllClicked: filter.chooseAll()
        onViewTypeChosen: type => root.viewTypeChosen(type)
        filtersOffered: root.ownFilters
        filtered: root.saysSomething(root.filters)
        onFiltersClicked: root.ownFilters ? Forms.openFilters(root.list, root.filters, root.narrow) : root.filtersClicked()
        Keys.onDownPressed: root.enterRows()
        Keys.onReturnPressed: root.enter()
        Keys.onEnterPressed: root.enter()
        onSearchTextChanged: {
            root._entering = null
            root.searchDelay > 0 && bar.searchText !== "" ? pause.restart() : root.search()
        }
    }
    AsyncLoaderView {
        id: place

        anchors { left: parent.left; right: parent.right; top: bar.visible ? bar.bottom : parent.top; bottom: parent.bottom }
        pending: !filter.loaded
        error: filter.loaded ? "" : filter.error
        retryOffered: true
        content: !root.supported ? null : root.viewType === "grid" || root.viewType === "group" ? grid : root.viewType === "table" ? root.ownLook(root.list.kind.table) : rows
        onRetried: root.list.load()
        Keys.onUpPressed: root.leaveRows()
        Keys.forwardTo: [keys]
    }
    ListKeys { id: keys; view: root.view; records: filter }
    Binding { target: root.table; property: "rows"; value: filter; when: root.table !== null }
    Column {
        visible: filter.loaded && (filter.count === 0 || !root.supported) && !(root.head?.height > 0)
        anchors.centerIn: place
        width: place.width - 32
        spacing: 8

        Icon { visible: root.emptyIcon !== "" && root.supported; anchors.horizontalCenter: parent.horizontalCenter; size: 64; name: root.emptyIcon; color: Theme.soft }
        Label {
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            text: root.emptyReason
            font.pixelSize: Theme.textSize
            color: Theme.soft
        }
        Label { visible: root.emptyNote !== "" && root.supported && !root.narrowed; width: parent.width; horizontalAlignment: Text.AlignHCenter; wrapMode: Text.Wrap; text: root.emptyNote; color: Theme.soft }
    }

    RecordFilter { // below the views, so that it outlives them
        id: filter

        list: root.list
        selection: root.selection
        onCountChanged: if (filter.count === 0 && !root.head) bar.searchFocus = true // else the keys would still reach the row that was last
        onStateChanged: if (root._entering && root._entering === root.Window.activeFocusItem) root.enterRows()
        onChosen: id => root.chosen(id)
        onOpened: id => root.opened(id)
    }
    Timer { // once the view has its place, too
        id: atEnd

        interval: 0
        running: root.list.kind.beginsAtEnd && root.view?.count > 0 && !root.list.loading
        onTriggered: !root.several && root.selection.count > 0 ? filter.goTo(root.selection.ids[0]) : filter.goToLast()
    }
    Timer { id: pause; interval: root.searchDelay; onTriggered: root.search() }
    Component { id: plainRow; RecordRow {} }
    Component { id: plainCell; RecordCell {} }
    Component {
        id: rows

        RowsView {
            rows: filter
            delegate: root.row
        }
    }
    Component {
        id: grid

        RecordGrid {
            head: root.gridHead
            leastHeight: root.leastCellHeight
            rows: filter
            delegate: root.cell
        }
    }
}
