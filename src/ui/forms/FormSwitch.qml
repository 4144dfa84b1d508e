import QtQuick

/// Two named states in a form.
FormField {
    id: root

    property alias yesText: field.yesText
    property alias noText: field.noText
    property alias noTone: field.noTone

    TwoWaySwitch { id: field; checked: root.value === true; onToggled: root.edit(checked) }
}
