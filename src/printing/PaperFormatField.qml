import QtQuick
import Talvoro.Printing
import Talvoro.Ui

/// On which paper documents and reports are looked at.
ComboField {
    id: root

    required property PaperFormats formats
    readonly property int place: formats.choices.findIndex(format => format.value === formats.chosen)

    label: qsTrId("Page Size")
    model: formats.choices
    textRole: "text"
    valueRole: "value"
    currentIndex: place
    onModelChanged: currentIndex = Qt.binding(() => root.place) // a new model starts at its first value
    onActivated: root.formats.chosen = currentValue
}
