import QtQuick
import Talvoro.Ui

/// Asks where a PDF file goes, by the system's own dialog.
Popup {
    id: root

    property url file ///< proposed

    background: null
    contentItem: Item {}
    onOpened: {
        files.ask(root.file)
        if (!files.visible) // it can't be opened
            root.close()
    }

    SaveFileDialog {
        id: files

        title: qsTrId("save document as PDF")
        defaultSuffix: "pdf"
        nameFilters: ["PDF (*.pdf)"]
        onAccepted: root.answer(selectedFile)
        onRejected: root.close()
    }
}
