import QtQuick
import Talvoro.Ui

/// A record that lies in others of its kind, such as a category, with those above it: "Food / Fruit". Kinds without a page of
/// their own are changed where they are picked.
RecordRow {
    id: root

    property bool changeable: true

    function pathOf(record: var): string { return (record.parent ? root.pathOf(record.parent) + " / " : "") + record.title }

    text: root.pathOf({ title: model.displayText ?? "", parent: model.parent })
    tail: ChangeButtons { visible: root.changeable; rows: root.rows; recordId: root.model.id ?? ""; selected: root.selected }
}
