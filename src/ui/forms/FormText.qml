import QtQuick
import Talvoro.Ui

/// A line of text in a form.
FormField {
    id: root

    property bool translated: false ///< a stored text that is a translation key shows its translation until it is changed
    property bool digits: false ///< takes nothing else, but keeps the zeros before a number
    property bool leftToRight: false ///< a code or a number; it stands on the right in every language

    property var _key              ///< what was stored before the first edit
    property bool _keepsKey: false ///< the translation was typed again, or a scan was taken back

    function take(text: string) {
        if (!root.touched)
            root._key = root.value
        root._keepsKey = root.translated && text === qsTrId(root._key ?? "")
        root.edit(root._keepsKey ? root._key : text)
    }

    TextField {
        content: root.digits ? TextField.Digits : TextField.Text
        text: root.translated && (!root.touched || root._keepsKey) ? qsTrId(root.value ?? "") : root.value ?? ""
        error: root.error
        horizontalAlignment: root.leftToRight && !mirrored ? TextInput.AlignRight : TextInput.AlignLeft
        onTextEdited: root.take(text)
    }
}
