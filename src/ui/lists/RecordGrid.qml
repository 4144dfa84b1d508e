import QtQuick
import QtQuick.Templates as T

/// The grid of a `RecordsView`, with something above its cells that moves with them.
GridView {
    id: root

    property var rows ///< its model; in this order for the reason that a `RowsView` has
    onRowsChanged: {
        reuseItems = false
        model = rows
        reuseItems = true
    }

    property Component head: null
    property real leastHeight: 0 ///< of a cell; it is a square where that is enough
    property bool scrolled: false

    function showBeginning() {
        if (root.count > 0)
            root.positionViewAtBeginning()
        else
            root.contentY = root.originY // without cells the view wouldn't move
    }

    readonly property int columns: Math.max(2, Math.ceil(width / 256))

    focus: true
    clip: true
    Accessible.role: Accessible.List
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 0
    reuseItems: true
    highlightMoveDuration: 0
    cellWidth: Math.floor(width / columns)
    cellHeight: Math.max(cellWidth, leastHeight)
    header: ComponentLoader { // a view refuses the components of files whose behaviour is bound
        readonly property RecordGrid grid: parent?.parent as RecordGrid

        component: grid?.head ?? null
        width: grid?.width ?? 0
    }
    onMovementStarted: scrolled = true
    onCurrentIndexChanged: if (currentIndex > 0) scrolled = true // by the keys, or to show a new record
    onOriginYChanged: if (!scrolled) showing.start() // what stands above the cells grows upwards, out of sight
    T.ScrollBar.vertical: ScrollBar { onPressedChanged: root.scrolled = true }

    Timer { id: showing; interval: 0; onTriggered: if (!root.scrolled) root.showBeginning() }
}
