import QtQuick
import QtQuick.Templates as T

/// The grid of a `RecordsView`, with something above its cells that moves with them.
GridView {
    id: root

    property Component head: null

    readonly property int columns: Math.max(1, Math.ceil(width / 256))

    focus: true
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 0
    reuseItems: true
    highlightMoveDuration: 0
    cellWidth: Math.floor(width / columns)
    cellHeight: cellWidth
    header: ComponentLoader { // a view refuses the components of files whose behaviour is bound
        component: (parent?.parent as RecordGrid)?.head ?? null
        width: parent?.width ?? 0
        onHeightChanged: Qt.callLater((parent.parent as RecordGrid).positionViewAtBeginning) // else it grows upwards, out of sight
    }
    T.ScrollBar.vertical: ScrollBar {}
}
