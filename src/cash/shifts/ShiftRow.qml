import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// A closed shift. Pickers show it without what can be done to it.
RecordRow {
    id: root

    text: qsTrId("shift") + ": " + (model.number ?? "") + (model.notes ? "      " + Translator.isolated(model.notes.replace(/\n/g, " ")) : "")
    noteLines: textWidth < 216 ? 2 : 1 // a day with its name takes that
    note: qsTrId("onDay") + " " + (model.displayText ?? "")
    tail: ChangeButtons { rows: root.rows; recordId: root.model.id ?? ""; selected: root.selected; visible: root.rows?.selection === Session.lists.shifts.selection }
}
