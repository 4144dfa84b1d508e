pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A line to type in. It selects its text when it gets the focus, so that typing replaces it.
///
/// `textEdited` follows every change by the user, also by the clear button.
T.TextField {
    id: root

    enum Content { Text, Decimal, Integer, Digits } ///< digits are no number: a point between them is only left out

    property alias label: frame.label
    property alias hint: frame.hint
    property alias name: frame.name
    property string error
    property string suffix ///< stands behind the text, like a currency
    property alias tail: tailSlot.data
    property int content: TextField.Text
    property int decimals: -1 ///< most digits after the point of a decimal number; -1 for any number of them
    property bool negative: false ///< a number may have a sign
    property bool clearable: false
    property bool password: false
    property bool takesCodes: password ///< scanned ones: a badge may hold a password, and no message may show it
    property bool obscured: password
    /// Without an outline the field is part of what it stands on, like the search of a list.
    property bool outlined: true

    readonly property bool refused: _refusal !== "" ///< part of what was typed or pasted last
    readonly property bool mirrored: LayoutMirroring.enabled
    /// Never 0: Qt 6.4 moves the text to the other side only when a padding changes as well.
    readonly property real tailWidth: tailRow.width > 0 ? tailRow.width + 4 : 1
    property bool _untouched: false ///< neither typed nor tapped into since it got the focus
    property string _refusal ///< why what was typed or pasted isn't there
    property bool _typing: false ///< not pasting
    property bool _behindPoint: false ///< that a whole number can't have

    /// What is typed behind a refused point belongs to it, else "2.5" would become 25. Enter waits once, for the reason to be seen.
    function holdBack(event: var) {
        root._typing = event.key < Qt.Key_Escape && !(event.modifiers & Qt.ControlModifier)
        if (root._behindPoint && (root._typing || event.key === Qt.Key_Return || event.key === Qt.Key_Enter))
            event.accepted = true
        if (!root._typing && event.text !== "")
            root._behindPoint = false
    }

    /// What is typed next replaces the text, also behind a tap.
    function offerAnew() {
        root._untouched = true
        root.selectAll()
    }
    /// Who has just come replaces the text, who has typed corrects it. A tap into the empty part means the text's end: in Arabic Qt would
    /// go on before a number.
    function endTap(x: real) {
        const distance = root.mirrored ? root.width - root.rightPadding - x : x - root.leftPadding
        if (root._untouched)
            root.selectAll()
        else if (root.selectedText === "" && distance > root.contentWidth)
            root.cursorPosition = root.length
        root._untouched = false
    }

    width: frame.naturalWidth
    implicitWidth: frame.implicitWidth
    implicitHeight: frame.implicitHeight + bottomInset
    leftPadding: 12 + (mirrored ? tailWidth : 0)
    rightPadding: 12 + (mirrored ? 0 : tailWidth)
    bottomInset: frame.errorHeight
    bottomPadding: bottomInset
    font { family: Theme.fontFamily; pixelSize: Theme.textSize }
    color: enabled ? Theme.ink : Theme.soft
    selectionColor: Theme.primary
    selectedTextColor: Theme.primaryInk
    selectByMouse: true
    renderType: Theme.textRendering
    verticalAlignment: TextInput.AlignVCenter
    horizontalAlignment: TextInput.AlignLeft
    echoMode: obscured ? TextInput.Password : TextInput.Normal
    passwordCharacter: "•"
    validator: content !== TextField.Text ? numberValidator : activeFocus ? lineValidator : null // what is only shown stays as it is
    inputMethodHints: content === TextField.Decimal ? Qt.ImhFormattedNumbersOnly : content !== TextField.Text ? Qt.ImhDigitsOnly : password ? Qt.ImhSensitiveData | Qt.ImhNoPredictiveText : Qt.ImhNone
    Accessible.name: frame.name
    Accessible.description: frame.error

    onActiveFocusChanged: {
        root._untouched = root.activeFocus
        root._refusal = ""
        root._behindPoint = false
        if (root.activeFocus)
            root.selectAll()
        else
            root.cursorPosition = 0
    }
    onTextChanged: if (!root.activeFocus) root.cursorPosition = 0 // a text that is too long is read from its beginning
    onCursorPositionChanged: root._behindPoint = false
    onTextEdited: {
        root._untouched = false
        if (root.content !== TextField.Digits) // there the next digit would take it away
            root._refusal = ""
    }
    Keys.onPressed: event => root.holdBack(event)
    onReleased: event => {
        root.forceActiveFocus(Qt.MouseFocusReason) // Qt forgets it when the finger has rested
        Qt.callLater(root.endTap, event.x) // and places the cursor only after this
    }

    background: FieldFrame {
        id: frame

        control: root
        error: root.error || root._refusal
        outlined: root.outlined
        filled: root.length > 0 || root.preeditText !== ""
        tailWidth: root.tailWidth
    }

    LineValidator { id: lineValidator }
    NumberValidator {
        id: numberValidator

        decimals: root.content === TextField.Decimal ? root.decimals : 0
        negative: root.negative
        onRefused: text => {
            root._behindPoint = root._typing && root.content === TextField.Integer
            root._refusal = decimals === 0 ? qsTrId("only whole numbers") : Translator.filled(qsTrId("{text} is no clear number"), { text: text })
        }
    }

    Row {
        id: tailRow

        anchors { right: parent.right; rightMargin: width > 0 ? 4 : 0; verticalCenter: parent.verticalCenter; verticalCenterOffset: -root.bottomInset / 2 }

        Label { visible: root.suffix !== ""; text: root.suffix; color: Theme.soft; leftPadding: 4; rightPadding: 8; anchors.verticalCenter: parent.verticalCenter }
        Row { id: tailSlot }
        Repeater { // most fields have no button, and forms have many fields
            model: root.password ? 1 : 0

            IconButton {
                height: Theme.rowHeight
                focusPolicy: Qt.NoFocus // Tab leads from a password to its confirmation
                icon { name: root.obscured ? "eye-slash" : "eye"; color: Theme.soft }
                text: root.obscured ? qsTrId("show password") : qsTrId("hide password")
                onClicked: root.obscured = !root.obscured
            }
        }
        Repeater {
            model: root.clearable ? 1 : 0

            IconButton {
                visible: root.length > 0 && root.enabled
                height: Theme.rowHeight
                focusPolicy: Qt.NoFocus
                icon { name: "x"; color: Theme.soft }
                text: qsTrId("clear")
                onClicked: {
                    root.clear()
                    root.textEdited()
                    root.forceActiveFocus(Qt.MouseFocusReason)
                }
            }
        }
    }
}
