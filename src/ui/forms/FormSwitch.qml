import QtQuick

/// Two named states in a form.
FormField {
    id: root

    property alias yesText: field.yesText
    property alias noText: field.noText

    TwoWaySwitch { id: field; checked: root.value === true; onToggled: root.edit(checked) }
}
