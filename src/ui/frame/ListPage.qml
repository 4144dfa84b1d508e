import QtQuick
import Talvoro.Lists

/// The page of a kind of records: `ListPage { title: qsTrId("units"); list: Session.lists.units }` is complete.
///
/// What a kind has beside that, `RecordKind` tells, for its pickers too. A page can have more `actions`, `bar.filtersOffered` with
/// `filtersClicked`, and `where` for what these leave. Filters of the kind itself come by its `filterForm`.
Page {
    id: root

    required property RecordList list
    property alias several: view.several
    property alias where: view.where
    property alias barNeeded: view.barNeeded
    property alias bar: view.bar
    property alias view: view
    property alias beside: beside.data ///< what the selected record leads to, where there is room for both
    property real besideShare: 0.6     ///< of the page
    property bool besideOpen: true     ///< there is something to show in it
    readonly property bool roomy: width >= 900
    property real listWidth: 1 ///< the share of the page that the list takes
    signal filtersClicked()

    actions: ListActions { id: tools; list: root.list; buttonWidth: root.actionWidth }

    RecordsView {
        id: view

        anchors { top: parent.top; bottom: parent.bottom; left: parent.left }
        width: Math.floor(parent.width * root.listWidth) - beside.width
        focus: visible // at each visit, whatever had it in the last one
        list: root.list
        filters: root.list.where
        onFiltersChosen: filters => root.list.where = filters
        onViewTypeChosen: type => root.list.viewType = type
        onFiltersClicked: root.filtersClicked()
        onOpened: id => tools.edit(id)
        Keys.onDeletePressed: tools.remove()
    }
    Item {
        id: beside

        visible: root.roomy && root.besideOpen && children.length > 1
        anchors { right: parent.right; top: parent.top; bottom: parent.bottom }
        width: visible ? Math.round(parent.width * root.besideShare) : 0

        Rule { anchors { left: parent.left; top: parent.top; bottom: parent.bottom } }
    }
    Connections {
        target: root.list

        function onAdded(ids: var) { view.show(ids[0]) }
    }
}
