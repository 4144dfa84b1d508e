import QtQuick
import Talvoro.Ui

/// A line of text in a form.
FormField {
    id: root

    property bool translated: false ///< a stored text that is a translation key shows its translation until it is changed
    property bool digits: false ///< takes nothing else, but keeps the zeros before a number
    property bool leftToRight: false ///< a code or a number; it stands on the right in every language

    TextField {
        content: root.digits ? TextField.Integer : TextField.Text
        text: root.translated && !root.touched ? qsTrId(root.value ?? "") : root.value ?? ""
        error: root.error
        horizontalAlignment: root.leftToRight && !mirrored ? TextInput.AlignRight : TextInput.AlignLeft
        onTextEdited: root.edit(text)
    }
}
