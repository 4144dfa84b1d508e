import QtQuick
import Talvoro.Lists
import Talvoro.Ui

/// The page that edits the one record of a list, such as the shop's own details. Sections in it take its `editor`:
///
///     RecordPage {
///         id: root
///         list: Session.lists.company
///         FormArea { anchors.fill: parent; editor: root.editor; FormText { key: "name"; title: qsTrId("name") } }
///     }
SavePage {
    id: root

    required property RecordList list
    property string editedText: qsTrId("saved successfully") ///< said after a change
    readonly property RecordEditor editor: RecordEditor {
        list: root.list
        onSaved: (record, added) => Messages.showSuccessToast(added ? qsTrId("saved successfully") : root.editedText)
        onFailed: message => Messages.showErrorToast(message)
    }

    saveEnabled: editor.ready && editor.changed && editor.valid
    unsaved: editor.changed
    saving: editor.saving
    onSaveClicked: editor.save()

    Rectangle { // over what has nothing to show yet
        visible: !root.editor.ready
        anchors.fill: parent
        z: 1
        color: Theme.sheet

        AsyncLoaderView { anchors.fill: parent; pending: true; error: root.list.error; retryOffered: true; onRetried: root.list.load() }
    }
}
