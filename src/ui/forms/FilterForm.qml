import QtQuick
import Talvoro.Lists

/// The form in which the user says what records a list shows. Its fields hold values that those have; one without a value
/// lets all through. A kind's form is this with its fields in it, and its `filterForm` names the file.
DialogFrame {
    id: root

    required property RecordList list

    title: qsTrId("search filters")
    acceptText: qsTrId("apply")
    acceptEnabled: editor.valid
    onAccepted: {
        root.list.where = root.editor.values
        root.close()
    }

    editor: RecordEditor { preset: root.list.where }
}
