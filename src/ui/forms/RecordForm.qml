import QtQuick
import Talvoro.Lists
import Talvoro.Ui

/// The form that adds or edits a record of a list. A kind's form is this with its fields in it:
///
///     RecordForm { addTitle: qsTrId("add unit"); editTitle: qsTrId("edit unit"); FormText { key: "name"; title: qsTrId("name"); mandatory: true } }
///
/// It answers the record once that is saved; after a failure it stays as it is and says why. `Forms.open` shows it.
DialogFrame {
    id: root

    required property RecordList list
    property string recordId ///< empty for a new record
    property string addTitle ///< in whole words: other languages don't join "add" and a noun
    property string editTitle
    property alias preset: editor.preset ///< what a new record starts with

    function save() { editor.save() }
    function finish(record: var) { root.answer(record) } ///< once it is saved

    title: recordId === "" ? addTitle : editTitle
    acceptEnabled: editor.valid && editor.ready
    busy: editor.saving
    unsaved: editor.changed
    onAccepted: root.save()

    editor: RecordEditor {
        id: editor

        list: root.list
        recordId: root.recordId
        onSaved: record => root.finish(record)
        onFailed: message => Messages.showErrorToast(message)
    }
}
