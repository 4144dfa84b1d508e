import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The documents of the shop, or those that `where` leaves, and beside them the one that is selected.
FocusScope {
    id: root

    property alias where: view.where
    property alias filters: view.filters
    property alias visited: view.visited
    readonly property bool roomy: width >= 1000
    signal filtersChosen(filters: var)

    Component.onCompleted: view.selection.clearSelection()

    RecordsView {
        id: view

        anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
        width: root.roomy ? Math.floor(parent.width * 0.6) : parent.width
        focus: visible
        list: Session.lists.documents
        several: false
        onFiltersChosen: filters => root.filtersChosen(filters)
        onOpened: id => DocumentActions.open(id)
    }
    Rule { id: line; visible: root.roomy; anchors { left: view.right; top: parent.top; bottom: parent.bottom } }
    DocumentPane {
        visible: root.roomy
        anchors { left: line.right; right: parent.right; top: parent.top; bottom: parent.bottom }
        documentId: view.selection.ids[0] ?? ""
    }
}
