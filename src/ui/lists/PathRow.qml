import QtQuick
import Talvoro.Ui

/// A record that lies in others of its kind, such as a category, with those above it: "Food / Fruit". Kinds without a page of
/// their own are changed where they are picked.
RecordRow {
    id: root

    property bool changeable: true

    function pathOf(record: var): string { return (record.parent ? root.pathOf(record.parent) + " / " : "") + record.title }

    text: root.pathOf({ title: model.displayText ?? "", parent: model.parent })
    tail: Row {
        visible: root.changeable

        IconButton {
            visible: root.rows?.list.canEdit ?? false
            icon { name: "pencil-simple"; color: root.selected ? Theme.primaryInk : Theme.ink }
            text: qsTrId("edit")
            onClicked: Forms.open(root.rows.list, root.model.id)
        }
        IconButton {
            visible: root.rows?.list.canDelete ?? false
            icon { name: "trash"; color: root.selected ? Theme.primaryInk : Theme.bad }
            text: qsTrId("delete")
            onClicked: root.rows.list.planRemoval([root.model.id])
        }
    }
}
