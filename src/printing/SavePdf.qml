import QtQuick
import QtQuick.Dialogs
import Talvoro.Ui

/// Asks where a PDF file goes, by the system's own dialog.
Popup {
    id: root

    property url file ///< proposed

    background: null
    contentItem: Item {}
    onOpened: files.open()

    FileDialog {
        id: files

        title: qsTrId("save document as PDF")
        fileMode: FileDialog.SaveFile
        defaultSuffix: "pdf"
        nameFilters: ["PDF (*.pdf)"]
        currentFile: root.file
        onAccepted: root.answer(selectedFile)
        onRejected: root.close()
    }
}
