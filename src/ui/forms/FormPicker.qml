import QtQuick
import Talvoro.Lists

/// Records of another list in a form: one, or several. Whoever may save a record may choose what that one names; what only narrows a view
/// or a report is chosen from lists that its user may see.
FormField {
    id: root

    required property RecordList list
    property alias several: field.several
    property alias clearable: field.clearable
    property alias where: field.where
    property alias emptyText: field.emptyText
    property alias nameOf: field.nameOf
    property alias addable: field.addable
    property alias unusedToo: field.unusedToo
    property alias needed: field.needed
    property alias buttons: field.tail ///< more of them in the field
    property bool byId: false ///< the form's record holds only the id of the picked one, or of several

    property var _named: [] ///< the records with those ids
    property int _edits: 0  ///< in the list, while this is shown

    function picked(): var { // not by `isEmpty`, which may still be that of the value before
        if (root.several)
            return Array.from(root.value ?? [])
        return root.value && root.value.id !== null ? [root.value] : []
    }
    /// A picked record as the list has it now.
    function current(record: var): var {
        const now = root._edits > 0 && record.id ? root.list.record(record.id) : {}
        return now.id ? now : record
    }
    function findNamed() {
        if (!root.byId)
            return
        const ids = root.picked()
        root._named = root.list.provide(ids) ? ids.map(id => root.list.record(id)).filter(record => record.id) : []
    }

    onValueChanged: root.findNamed()
    Component.onCompleted: root.findNamed()

    RecordPicker {
        id: field

        list: root.list
        needed: root.mandatory || !!root.editor?.list
        clearable: !root.mandatory
        records: root.byId ? root._named : root.picked().map(record => root.current(record))
        error: root.error !== "" || !root.byId || root._named.length > 0 ? root.error : root.list.error
        onPicked: records => {
            const values = root.byId ? records.map(record => record.id) : records
            root.edit(root.several ? values : values[0] ?? null)
        }
    }
    Connections {
        target: root.list
        enabled: root.byId

        function onLoadingChanged() { if (root.list.loaded) root.findNamed() }
        function onEdited() { root.findNamed() }
        function onRemoved() { root.findNamed() }
    }
    Connections {
        target: root.list
        enabled: !root.byId

        function onEdited() { ++root._edits }
        function onRemoved(ids: var) {
            const left = root.picked().filter(record => !ids.includes(record.id))
            if (left.length < root.picked().length)
                root.edit(root.several ? left : null)
        }
    }
}
