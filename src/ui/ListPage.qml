import QtQuick
import Talvoro.Data

/// The page of a kind of records: `ListPage { title: qsTrId("units"); list: Session.lists.units }` is complete.
///
/// What a kind has beside that are properties: its own `row` and `cell`, more `actions`, filters in the `bar`.
Page {
    id: root

    required property RecordList list
    property alias several: view.several
    property alias where: view.where
    property alias row: view.row
    property alias cell: view.cell
    property alias barNeeded: view.barNeeded
    property alias bar: view.bar

    actions: ListActions { id: tools; list: root.list }

    RecordsView {
        id: view

        anchors.fill: parent
        focus: true
        list: root.list
        onViewTypeChosen: type => root.list.viewType = type
        onOpened: id => tools.edit(id)
        Keys.onDeletePressed: tools.remove()
    }
    Connections {
        target: root.list

        function onAdded(id: string) { view.show(id) }
    }
}
