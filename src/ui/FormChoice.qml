import QtQuick

/// One of a few values in a form.
FormField {
    id: root

    property var choices: [] ///< objects with `value` and `text`
    property string otherText ///< shown for a value that is none of them
    property alias font: field.font

    readonly property int place: choices.findIndex(choice => choice.value === root.value)

    ComboField {
        id: field

        model: root.choices
        textRole: "text"
        valueRole: "value"
        error: root.error
        currentIndex: root.place
        displayText: currentIndex < 0 ? root.otherText : currentText
        onModelChanged: currentIndex = Qt.binding(() => root.place) // a new model starts at its first value
        onActivated: root.edit(currentValue)
    }
}
