import QtQuick
import Talvoro.Ui

/// A number to type in, a whole one without `decimals`. Bind `number`, null for none, and follow `numberEdited`. What is typed stays as it is while it says the
/// same number.
TextField {
    id: root

    property var number: null
    property bool kept: false ///< without a text it is the number that was there; else none
    signal numberEdited(number: var)

    property var _shown: null ///< before anything was typed: the same text stands for it again, with all its decimals

    function textOf(number: var): string { return number === null || number === undefined || !isFinite(number) ? "" : Numbers.formatNumberTrimmed(number, Math.max(0, root.decimals)) }
    function typed(): var {
        if (root.text === root.textOf(root._shown))
            return root._shown
        const number = Numbers.parseDecimal(root.text)
        return isNaN(number) || (root.decimals <= 0 && number !== Math.floor(number)) ? null : number
    }
    function show() {
        if (!root.activeFocus)
            root._shown = root.number ?? null
        const text = root.textOf(root.number)
        const emptied = root.activeFocus && !root.typed() && (root.kept || !root.number) // to type another one
        if (!emptied && root.textOf(root.typed()) !== text)
            root.text = text
    }

    content: TextField.Decimal
    onTextEdited: root.numberEdited(root.typed() ?? (root.kept ? root._shown : null))
    onNumberChanged: root.show()
    onActiveFocusChanged: root.show()
    Component.onCompleted: root.show()
}
