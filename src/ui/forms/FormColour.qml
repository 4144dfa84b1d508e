import QtQuick

/// A colour in a form.
FormField {
    id: root

    ColourField { value: root.value; onEdited: value => root.edit(value) }
}
