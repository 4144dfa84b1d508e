pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Data

/// The records of a list with search and view options, as pages and pickers show them.
///
/// The arrow keys walk through the records, the space bar selects, Enter opens, Ctrl+A selects all.
FocusScope {
    id: root

    required property RecordList list
    property Selection selection: list.selection
    property alias several: filter.several ///< may be selected at a time
    property alias where: filter.where     ///< values that shown records have, such as `({ isActive: true })`
    property string viewType: list.viewType
    property var viewTypes: list.kind.viewTypes
    property Component row: RecordRow {}
    property Component cell: RecordCell {}
    property bool barNeeded: true ///< when there is nothing to search, too
    property alias bar: bar       ///< for filters, preferences and more controls
    signal viewTypeChosen(viewType: string)
    signal chosen(id: string)
    signal opened(id: string)

    readonly property bool supported: viewTypes.includes(viewType)

    function focusSearch() { bar.focusSearch() }
    /// Moves to a record when it is shown.
    function show(id: string) {
        const row = filter.rowOf(id)
        if (row >= 0 && place.item)
            place.item.currentIndex = row
    }

    Component.onCompleted: root.list.load()

    RecordFilter {
        id: filter

        list: root.list
        selection: root.selection
        searchText: bar.searchText
        onChosen: id => root.chosen(id)
        onOpened: id => root.opened(id)
    }
    ViewOptionsBar {
        id: bar

        visible: root.barNeeded || root.list.count > 0
        anchors { left: parent.left; right: parent.right; top: parent.top }
        selectAllOffered: root.several
        viewTypes: root.viewTypes
        viewType: root.viewType
        onSelectAllClicked: root.selection.toggleAll()
        onViewTypeChosen: type => root.viewTypeChosen(type)
        Keys.onDownPressed: place.forceActiveFocus(Qt.TabFocusReason)
        Keys.onReturnPressed: place.forceActiveFocus(Qt.TabFocusReason)
        Keys.onEnterPressed: place.forceActiveFocus(Qt.TabFocusReason)
    }
    AsyncLoaderView {
        id: place

        anchors { left: parent.left; right: parent.right; top: bar.visible ? bar.bottom : parent.top; bottom: parent.bottom }
        focus: true
        pending: !root.list.loaded
        error: root.list.loaded ? "" : root.list.error
        retryOffered: true
        content: !root.supported ? null : root.viewType === "grid" ? grid : rows
        onRetried: root.list.load()
        Keys.onUpPressed: root.focusSearch()
        Keys.onPressed: event => {
            if (event.matches(StandardKey.SelectAll) && root.several)
                root.selection.toggleAll()
            else
                event.accepted = false
        }
    }
    Label {
        visible: root.list.loaded && (filter.count === 0 || !root.supported)
        anchors.centerIn: place
        width: place.width - 32
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        text: root.supported ? qsTrId(root.list.kind.emptyText) : qsTrId("unsupported view type") + " (ViewType." + root.viewType + ")."
        font.pixelSize: Theme.textSize
        color: Theme.soft
    }

    Component {
        id: rows

        ListView {
            focus: true
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            reuseItems: true
            model: filter
            delegate: root.row
            T.ScrollBar.vertical: ScrollBar {}
        }
    }
    Component {
        id: grid

        GridView {
            readonly property int columns: Math.max(1, Math.ceil(width / 256))

            focus: true
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            reuseItems: true
            cellWidth: Math.floor(width / columns)
            cellHeight: cellWidth
            model: filter
            delegate: root.cell
            T.ScrollBar.vertical: ScrollBar {}
        }
    }
}
