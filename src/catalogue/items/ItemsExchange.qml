import QtQuick
import QtQuick.Dialogs
import Talvoro.Catalogue
import Talvoro.Ui

/// The export and the import of all items, with what they ask and say.
Item {
    id: root

    function exportItems() {
        Messages.choose({
            title: qsTrId("Export Items"), text: qsTrId("Select the format you want to export:"), icon: "upload-simple",
            answers: [{ text: "JSON", icon: "files", colour: "primary", enter: true }, { text: qsTrId("cancel"), icon: "x", colour: "bad", harmless: true }]
        }, answer => {
            if (answer === 0)
                transfer.prepareExport()
        })
    }
    function importItems() { Files.choose(source) }

    /// What came in, and what didn't and why.
    function showReport(report: var) {
        const lines = [["Imported", report.imported], ["Duplicated", report.duplicated], ["Replaced", report.replaced], ["Skipped", report.skipped]]
        Messages.choose({
            title: qsTrId("Import Summary:"), text: lines.map(line => qsTrId(line[0]) + ": " + line[1]).join("\n"), icon: "tray-arrow-down",
            content: report.problems.length > 0 ? "Catalogue/ImportProblems" : "", properties: { problems: report.problems },
            answers: [{ text: qsTrId("Done"), icon: "check", colour: "good" }]
        })
    }

    ItemsTransfer {
        id: transfer

        onRunningChanged: Forms.setUnsaved(transfer, running)
        onExportReady: file => target.ask(file)
        onConflictFound: itemName => Messages.choose({
            title: qsTrId("Import Conflict"), text: Translator.filled(qsTrId("Item ({itemName}) already exists. How would you like to proceed?"), { itemName: itemName }),
            detail: qsTrId("way to replace many items"),
            answers: [{ text: qsTrId("SKIP All"), icon: "x-circle" }, { text: qsTrId("SKIP"), icon: "x", harmless: true, enter: true }, { text: qsTrId("DUPLICATE"), icon: "copy" }, { text: qsTrId("REPLACE"), icon: "swap" }]
        }, answer => {
            const choices = [ItemsTransfer.Skip, ItemsTransfer.Skip, ItemsTransfer.Duplicate, ItemsTransfer.Replace]
            transfer.answer(choices[answer], answer === 0)
        })
        onImported: report => root.showReport(report)
    }
    SaveFileDialog {
        id: target

        title: qsTrId("Save Export File")
        defaultSuffix: "json"
        nameFilters: ["JSON (*.json)"]
        onAccepted: transfer.exportItems(selectedFile)
    }
    FileDialog {
        id: source

        title: qsTrId("choose a file with items")
        nameFilters: ["CSV, JSON (*.csv *.json)"]
        onAccepted: transfer.importItems(selectedFile)
    }
    ProgressDialog { visible: transfer.running; text: qsTrId("transferring items"); percent: transfer.progress }
}
