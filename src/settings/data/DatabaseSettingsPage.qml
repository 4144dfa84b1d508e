import QtQuick
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui

/// The backups, and the way to clear the shop's data.
SavePage {
    title: qsTrId("settings.sections.databaseSettings")
    saveEnabled: backups.changed
    saving: backups.saving
    onSaveClicked: backups.save()

    BackupSettingsHolder { id: backups }
    DatabaseResetHolder { id: databaseReset }

    ScrollArea {
        anchors.fill: parent
        contentHeight: column.height + 24

        Column {
            id: column

            anchors { left: parent.left; leftMargin: 12; top: parent.top; topMargin: 12 }
            width: Math.min(640, parent.width - 24)

            Item {
                width: parent.width
                height: backup.height + 24

                Button {
                    id: backup

                    anchors { left: parent.left; top: parent.top; margins: 12 }
                    icon.name: "floppy-disk"
                    text: qsTrId("Save A Database Backup")
                    busy: backups.backingUp
                    onClicked: folderDialog.open()
                }
                ProgressBar { visible: backups.backingUp; anchors { left: backup.right; right: parent.right; margins: 12; verticalCenter: backup.verticalCenter } percent: backups.progress }
            }
            Section {
                title: qsTrId("Default backup location")

                FolderField { id: place; width: parent.width; folder: backups.folder; onChosen: folder => backups.folder = folder }
                footer: Paragraph {
                    y: 12
                    width: parent.width
                    color: Theme.soft
                    text: Translator.filled(qsTrId("how to restore"), { backups: Files.shown((place.exists ? backups.folder : backups.documentsFolder) + "/talvoro_pos/Backups"), data: Files.shown(Session.dataFolder) })
                }
            }
            Section {
                title: qsTrId("Max number of backup folders")
                maximumWidth: 160

                TextField { content: TextField.Integer; text: backups.maxNumber; onTextEdited: backups.maxNumber = text }
            }
            Section {
                title: qsTrId("Save backup each")
                maximumWidth: 160

                TextField { content: TextField.Integer; suffix: qsTrId("in minutes"); text: backups.period; onTextEdited: backups.period = text }
            }
            Item { width: 1; height: 12 }
            Rule { anchors { left: parent.left; right: parent.right; margins: 12 } }
            Item { width: 1; height: 12 }
            Section {
                title: qsTrId("Reset Database")

                Label {
                    width: (parent as SectionSlot).width
                    wrapMode: Text.Wrap
                    color: Theme.soft
                    lineHeight: 1.3
                    text: qsTrId("Clear operational data (documents, items, clients, expenses, …) while keeping your configuration and defaults. A backup is created automatically before anything is deleted.")
                }
                footer: Button {
                    y: 12
                    anchors.left: parent.left
                    icon.name: "broom"
                    text: qsTrId("Reset Database")
                    textColor: Theme.bad
                    edgeColor: Theme.bad
                    onClicked: Session.lists.documents.leave(() => databaseReset.start())
                }
            }
        }
    }

    BackupFolderDialog { id: folderDialog; onAboutToShow: folder = backups.documentsFolder; onChosen: folder => backups.makeBackup(folder) }
    DatabaseResetDialog {
        reset: databaseReset
        visible: databaseReset.stage === DatabaseResetHolder.Choosing
        onClosed: databaseReset.leave(DatabaseResetHolder.Choosing)
    }
    AdminAuthorizationDialog {
        message: qsTrId("Enter an administrator's username and password to reset the database.")
        busy: databaseReset.busy
        error: databaseReset.error
        visible: databaseReset.stage === DatabaseResetHolder.Authorizing
        onSubmitted: (username, password) => databaseReset.authorize(username, password)
        onClosed: databaseReset.leave(DatabaseResetHolder.Authorizing)
    }
    ProgressDialog {
        text: qsTrId("Resetting database…")
        percent: databaseReset.progress
        visible: databaseReset.stage === DatabaseResetHolder.Resetting
    }
}
