import QtQuick
import QtQuick.Templates as T

/// A popup that belongs to a field, its parent: below it, or above it where there is more room. Only what must be seen `whole` may cover
/// the field.
Popup {
    id: root

    property real wantedHeight: implicitHeight
    property real fieldHeight: Theme.rowHeight ///< without the error below it
    property bool whole: false                 ///< it doesn't scroll
    property real _left: 0
    property real _above: 0
    property real _below: Infinity
    readonly property bool upwards: _below < (whole ? wantedHeight : Math.min(wantedHeight, 5 * Theme.rowHeight)) && _above > _below ///< it covers what the field is about
    readonly property bool covers: whole && wantedHeight > Math.max(_above, _below)

    function measure() {
        const field = root.parent.mapToItem(T.Overlay.overlay, 0, 0)
        root._left = field.x / Theme.appScale
        root._above = field.y / Theme.appScale - 8
        root._below = root.windowHeight - field.y / Theme.appScale - root.fieldHeight - 8
    }

    x: Math.max(4 - _left, Math.min(mirrored ? parent.width - width : 0, windowWidth - _left - width - 4))
    y: covers ? Math.max(4, windowHeight - height - 4) - (_above + 8) : upwards ? -height - 4 : fieldHeight + 4
    height: Math.min(wantedHeight, covers ? windowHeight - 8 : upwards ? _above : _below)
    margins: -1 // Qt would reckon without the scale
    onAboutToShow: root.measure()
}
