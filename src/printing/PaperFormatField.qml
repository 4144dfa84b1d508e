import QtQuick
import Talvoro.Printing
import Talvoro.Ui

/// On which paper documents and reports are looked at.
ComboField {
    id: root

    required property PaperFormats formats
    readonly property int place: formats.choices.findIndex(format => format.value === formats.chosen)

    function open(event: KeyEvent) {
        event.accepted = !root.popup.visible // else it chooses
        if (event.accepted)
            root.popup.open()
    }

    label: qsTrId("Page Size")
    model: formats.choices
    textRole: "text"
    valueRole: "value"
    currentIndex: place
    onModelChanged: currentIndex = Qt.binding(() => root.place) // a new model starts at its first value
    Keys.onReturnPressed: event => root.open(event)
    Keys.onEnterPressed: event => root.open(event)
    onActivated: root.formats.chosen = currentValue
}
