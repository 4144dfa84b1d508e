import Talvoro.Ui

RecordRow {
    id: root

    text: (mirrored ? "\u200F" : "\u200E") + Translator.isolated(model.displayText) + "   " + Translator.isolated("(" + model.pattern + ")") // the name comes first, in whatever language it is
    note: model.description ?? ""
    tail: Label {
        text: root.model.isActive ? qsTrId("active") : qsTrId("inactive")
        color: root.selected ? Theme.primaryInk : root.model.isActive ? Theme.good : Theme.soft
    }
}
