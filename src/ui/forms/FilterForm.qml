import Talvoro.Lists

/// The form in which the user says what records a view shows. Its fields hold values that those have; one without a value lets
/// all through. A kind's form is this with its fields in it, and its `filterForm` names the file.
DialogFrame {
    id: root

    required property var filters ///< as they are when it opens

    title: qsTrId("search filters")
    acceptText: qsTrId("show results")
    acceptEnabled: editor.valid
    onAccepted: root.answer(root.editor.values)

    editor: RecordEditor { preset: root.filters }
}
