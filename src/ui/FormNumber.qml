import QtQuick
import Talvoro.Ui

/// A number in a form; none when it is left empty.
FormField {
    id: root

    property int decimals: 0

    TextField {
        id: field

        content: root.decimals === 0 ? TextField.Integer : TextField.Decimal
        decimals: root.decimals
        text: root.isEmpty ? "" : Numbers.formatNumberTrimmed(root.value, root.decimals)
        error: root.error
        onTextEdited: {
            const number = Numbers.parseDecimal(text)
            root.edit(isNaN(number) ? null : number)
        }
    }
}
