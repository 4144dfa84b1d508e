pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// What the kitchen is told about a line: notes to tick or to type. New ones are offered from now on, deleted ones no more.
Column {
    id: root

    required property LineEditor line
    readonly property RecordList notes: Session.lists.kitchenNotes
    property var offered: [] ///< their texts
    /// Those of the line's that are offered no longer: one text, so that a click that changes nothing of it finds the same buttons.
    readonly property string unoffered: Array.from(root.line.notes).filter(text => !root.offered.includes(text)).join("\n")

    /// Also for whoever saves while a note is still being typed.
    function add() {
        root.line.addNote(field.text)
        field.clear()
    }

    width: parent?.width ?? 0
    spacing: 12
    Component.onCompleted: root.notes.load()

    Connections {
        target: root.notes

        function onRemoved() { Messages.showSuccessToast(qsTrId("deleted successfully")) }
    }
    TextField {
        id: field

        anchors.left: parent.left
        width: Math.min(350, parent.width)
        hint: qsTrId("notes")
        tail: IconButton { height: Theme.rowHeight; icon { name: "check"; color: Theme.primary } text: qsTrId("add"); onClicked: root.add() }
        Keys.onReturnPressed: root.add()
        Keys.onEnterPressed: root.add()
    }
    Flow {
        width: parent.width
        spacing: 8

        Repeater { // a note that is no longer offered stays with its line until somebody takes it off
            model: root.unoffered === "" ? [] : root.unoffered.split("\n")
            delegate: Button {
                required property string modelData

                text: modelData
                kind: Button.Chosen
                icon.name: "check"
                implicitHeight: Theme.rowHeight
                focusPolicy: Qt.TabFocus // Enter saves the line
                Accessible.checkable: true
                Accessible.checked: true
                onClicked: root.line.toggleNote({ value: modelData })
            }
        }
        Repeater {
            model: root.notes
            delegate: Row {
                id: note

                required property var model
                readonly property bool chosen: root.line.notes.includes(model.value)
                property string value ///< also when the model has none any more

                function offer() {
                    value = model.value
                    root.offered = root.offered.concat(value)
                }

                Component.onCompleted: offer()
                Component.onDestruction: root.offered = root.offered.filter(text => text !== value)

                Button {
                    text: note.model.value
                    kind: note.chosen ? Button.Chosen : Button.Plain
                    icon.name: note.chosen ? "check" : ""
                    implicitHeight: Theme.rowHeight
                    focusPolicy: Qt.TabFocus
                    Accessible.checkable: true
                    Accessible.checked: note.chosen
                    onClicked: root.line.toggleNote({ id: note.model.id, value: note.model.value })
                }
                IconButton { size: Theme.rowHeight; icon { name: "x"; width: 16; color: Theme.soft } text: qsTrId("delete"); onClicked: root.notes.planRemoval([note.model.id]) }
            }
        }
    }
}
