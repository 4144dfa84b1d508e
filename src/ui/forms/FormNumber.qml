import QtQuick

/// A number in a form; none when it is left empty. Without `decimals` it is a whole one, and what isn't counts as none.
FormField {
    id: root

    property int decimals: 0
    property alias suffix: field.suffix
    property alias kept: field.kept

    NumberField {
        id: field

        decimals: root.decimals === 0 ? -1 : root.decimals
        number: root.value
        error: root.error
        onNumberEdited: number => root.edit(number)
    }
}
