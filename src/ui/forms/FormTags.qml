import QtQuick

/// Short texts in a form.
FormField {
    id: root

    property alias suggest: field.suggest
    property alias buttons: field.tail
    signal passed() ///< Enter while nothing is typed

    TagField { id: field; tags: root.value ?? []; error: root.error; onEdited: tags => root.edit(tags); onPassed: root.passed() }
}
