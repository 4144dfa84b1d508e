import QtQuick

/// A line of text in a form. A stored text that is a translation key shows its translation until it is changed.
FormField {
    id: root

    TextField {
        id: field

        text: root.touched ? root.value ?? "" : qsTrId(root.value ?? "")
        error: root.error
        onTextEdited: root.edit(text)
    }
}
