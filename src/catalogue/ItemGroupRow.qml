import Talvoro.Ui

/// A group with those above it: "Shop / Food / Fruit".
RecordRow {
    id: root

    function pathOf(group: var): string { return group.parent ? root.pathOf(group.parent) + " / " + group.title : group.title }

    text: pathOf({ title: model.displayText ?? "", parent: model.parent })
    warning: model.deletedAt ? qsTrId("deleted") : ""
}
