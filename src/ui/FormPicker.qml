import QtQuick

/// Records of another list in a form: one, or several.
FormField {
    id: root

    property alias list: field.list
    property alias several: field.several

    RecordPicker {
        id: field

        records: root.isEmpty ? [] : root.several ? root.value : [root.value]
        error: root.error
        onPicked: records => root.edit(root.several ? records : records[0] ?? null)
    }
}
