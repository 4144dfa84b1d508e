import QtQuick
import QtQuick.Dialogs
import Talvoro.Ui

/// A folder that the user chooses in the system's dialog. Bind `folder` and follow `chosen`.
PickerField {
    id: root

    property alias folder: check.path
    readonly property bool exists: check.exists
    signal chosen(folder: string)

    text: Files.shown(folder)
    icon { name: exists ? "folder-open" : "warning"; color: exists ? Theme.ink : Theme.bad }
    openerIcon: ""
    error: exists ? "" : qsTrId("Path does not exist")
    onClicked: Files.choose(dialog)

    FolderCheck { id: check }
    FolderDialog { id: dialog; currentFolder: root.exists ? Files.urlOf(root.folder) : ""; onAccepted: root.chosen(Files.pathOf(selectedFolder)) }
}
