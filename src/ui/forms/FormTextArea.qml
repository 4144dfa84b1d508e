import QtQuick

/// Several lines of text in a form.
FormField {
    id: root

    property alias hint: area.hint
    property alias minimumLines: area.minimumLines
    property alias maximumLines: area.maximumLines

    TextArea { id: area; text: root.value ?? ""; onTextEdited: root.edit(text) }
}
