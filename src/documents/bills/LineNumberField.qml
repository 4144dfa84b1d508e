import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// A number of an edited line. The text stays as it is typed until the field is left; without one the line keeps the number that it had,
/// or none.
TextField {
    id: root

    required property LineEditor line
    property real value
    property bool late: false ///< counts when the field is left, not at every key
    property int places: 6    ///< shown of a number that has more decimals than anybody types
    signal entered(number: real)

    property bool _typed: false
    property real _shown ///< the line's number before anything was typed

    function textOf(number: real): string {
        if (isNaN(number))
            return ""
        const exact = Numbers.formatNumberTrimmed(number, 6)
        return Numbers.parseDecimal(exact) === number ? exact : Numbers.formatNumberTrimmed(number, root.places)
    }
    function show() {
        root._shown = root.value
        if (Numbers.parseDecimal(root.text) !== root.value)
            root.text = root.textOf(root.value)
    }
    function enter() {
        const isBack = root.text === "" || root.text === root.textOf(root._shown)
        const number = isBack ? root._shown : Numbers.parseDecimal(root.text)
        root._typed = false
        if (isBack || !isNaN(number))
            root.entered(number)
    }
    /// For whoever saves while the field still has the focus.
    function finish() {
        if (root._typed)
            root.enter()
        root.line.settle()
    }

    content: TextField.Decimal
    onValueChanged: if (!root.activeFocus) root.show()
    onTextEdited: {
        root._typed = true
        if (!root.late)
            root.enter()
    }
    onEditingFinished: root.finish()
    Component.onCompleted: root.show()

    Connections { target: root.line; function onSettled() { root.show() } }
}
