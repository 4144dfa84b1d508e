pragma Singleton

import QtQuick
import Talvoro.Lists

/// Opens forms above whatever is shown, also above another form. The window shows them.
QtObject {
    id: root

    signal requested(form: url, properties: var, onSaved: var)
    signal closingAll()

    /// The form of the list's kind: for a record, or without an id for a new one. `onSaved` gets the record as stored.
    /// Nothing opens for a user who may not save it.
    function open(list: RecordList, id: string, onSaved: var) {
        const properties = { list: list, recordId: id }
        if (list.canSave(id))
            root.requested(list.kind.form, properties, onSaved)
    }
    /// The form for what a list shows.
    function openFilters(list: RecordList) { root.requested(list.kind.filterForm, { list: list }, null) }
    /// When the user to whom they belong leaves. What is being saved is saved.
    function closeAll() { root.closingAll() }
}
