import QtQuick

/// A line of text in a form.
FormField {
    id: root

    property bool translated: false ///< a stored text that is a translation key shows its translation until it is changed

    TextField {
        text: root.translated && !root.touched ? qsTrId(root.value ?? "") : root.value ?? ""
        error: root.error
        onTextEdited: root.edit(text)
    }
}
