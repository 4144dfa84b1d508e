import QtQuick

/// Where a cell stands in a row of a `RecordTable`, and what the row tells it.
Item {
    id: root

    required property Component cell
    property string key
    property var record
    property int index
    property bool selected
    property color color
    property font font

    Component.onCompleted: root.cell.createObject(root) // a Loader refuses the components of files whose behaviour is bound
}
