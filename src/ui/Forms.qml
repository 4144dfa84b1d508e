pragma Singleton

import QtQuick
import Talvoro.Data

/// Opens forms above whatever is shown, also above another form. The window shows them.
QtObject {
    id: root

    signal requested(form: url, properties: var, onSaved: var)
    signal closingAll()

    /// The form of the list's kind: for a record, or without an id for a new one. `onSaved` gets the record as stored.
    function open(list: RecordList, id: string, onSaved: var) {
        root.requested(list.kind.form, { list: list, recordId: id }, onSaved)
    }
    /// When the user to whom they belong leaves. What is being saved is saved.
    function closeAll() { root.closingAll() }
}
