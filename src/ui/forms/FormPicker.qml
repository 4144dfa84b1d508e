import QtQuick
import Talvoro.Lists

/// Records of another list in a form: one, or several.
FormField {
    id: root

    required property RecordList list
    property alias several: field.several
    property alias clearable: field.clearable
    property alias where: field.where
    property bool byId: false ///< the form's record holds only the id of the picked one

    property var _named: [] ///< the record with that id

    function findNamed() {
        if (!root.byId)
            return
        const record = root.isEmpty || !root.list.provide([root.value]) ? {} : root.list.record(root.value)
        root._named = record.id ? [record] : []
    }

    onValueChanged: root.findNamed()
    Component.onCompleted: root.findNamed()

    RecordPicker {
        id: field

        list: root.list
        clearable: !root.mandatory
        records: root.byId ? root._named : root.isEmpty ? [] : root.several ? root.value : [root.value]
        error: root.error !== "" || !root.byId || root._named.length > 0 ? root.error : root.list.error
        onPicked: records => root.edit(root.several ? records : root.byId ? records[0]?.id ?? null : records[0] ?? null)
    }
    Connections {
        target: root.list
        enabled: root.byId

        function onLoadingChanged() { if (root.list.loaded) root.findNamed() }
        function onEdited() { root.findNamed() }
        function onRemoved() { root.findNamed() }
    }
}
