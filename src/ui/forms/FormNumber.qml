import QtQuick
import Talvoro.Ui

/// A number in a form; none when it is left empty. Without `decimals` it is a whole one, and what isn't counts as none.
FormField {
    id: root

    property int decimals: 0

    function numberIn(text: string): var {
        const number = Numbers.parseDecimal(text)
        return isNaN(number) || (root.decimals === 0 && number !== Math.floor(number)) ? null : number
    }
    function show() {
        if (root.numberIn(field.text) !== (root.value ?? null)) // else it is as it was typed
            field.text = root.isEmpty ? "" : Numbers.formatNumberTrimmed(root.value, root.decimals)
    }

    onValueChanged: root.show()
    Component.onCompleted: root.show()

    TextField {
        id: field

        content: TextField.Decimal
        decimals: root.decimals === 0 ? -1 : root.decimals
        error: root.error
        onTextEdited: root.edit(root.numberIn(text))
    }
}
