import QtQuick
import Talvoro.Lists

/// A period in a form. It fills two values of the record, under `key` and `endKey`.
FormField {
    id: root

    property string endKey: "to"
    readonly property RecordValue end: RecordValue { editor: root.editor; path: root.form?.pathOf(root.endKey) ?? root.endKey }

    function dateOf(value: var): var { return value ? new Date(value) : null }

    key: "from"
    wide: true
    problem: field.error

    PeriodField {
        id: field

        from: root.dateOf(root.value)
        to: root.dateOf(root.end.value)
        onEdited: (from, to) => {
            root.editor.set(root.path, from)
            root.editor.set(root.end.path, to)
        }
    }
}
