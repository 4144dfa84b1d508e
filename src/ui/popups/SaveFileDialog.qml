import QtQuick
import QtQuick.Dialogs
import Talvoro.Ui

/// Asks where a new file goes. `ask` opens it with a proposal, whose folder it begins in.
FileDialog {
    id: root

    function ask(file: url) {
        root.currentFolder = String(file).replace(/[^/]*$/, "") // Qt's own dialog would begin in the program's
        root.currentFile = file
        Files.choose(root)
    }

    fileMode: FileDialog.SaveFile
    acceptLabel: qsTrId("save")
}
