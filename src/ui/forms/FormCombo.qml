import QtQuick

/// One of many named values in a form, from a list that opens.
FormField {
    id: root

    property var options: [] ///< objects with `text` and `value`
    property string otherText ///< shown for a value that is none of them
    property alias font: field.font

    readonly property int place: options.findIndex(option => option.value === root.value)

    ComboField {
        id: field

        model: root.options
        textRole: "text"
        valueRole: "value"
        error: root.error
        currentIndex: root.place
        displayText: currentIndex < 0 ? root.otherText : currentText
        onModelChanged: currentIndex = Qt.binding(() => root.place) // a new model starts at its first value
        onActivated: root.edit(currentValue)
    }
}
