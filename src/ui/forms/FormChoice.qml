import QtQuick

/// One of a few named values in a form.
FormField {
    id: root

    property alias options: bar.options

    ChoiceBar { id: bar; value: root.value; onChosen: value => root.edit(value) }
}
