import QtQuick

/// What a column shows of a record. It may hold controls that change the record, too.
Item {
    readonly property CellPlace place: parent as CellPlace
    readonly property var record: place?.record ?? ({}) ///< its fields by their keys
    readonly property var value: record?.[place?.key ?? ""] // the record of a row that ends is null
    readonly property int index: place?.index ?? -1
    readonly property bool selected: place?.selected ?? false
    readonly property color color: place?.color ?? Theme.ink ///< for texts, on whatever ground the row has
    readonly property font font: place?.font ?? Qt.font({ family: Theme.fontFamily, pixelSize: Theme.controlSize })

    anchors.fill: parent
}
