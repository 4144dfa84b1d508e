import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The shop cannot be opened.
ProblemPage {
    id: root

    signal shopsWanted()

    problem: Session.error
    onRetryClicked: Session.retry()

    Button { width: parent.width; icon.name: "storefront"; text: qsTrId("choose another shop"); onClicked: root.shopsWanted() }
    Paragraph { // whoever restores a backup needs both
        width: parent.width
        topPadding: 12
        horizontalAlignment: Text.AlignHCenter
        text: qsTrId("data is in").arg(Translator.isolated(Files.shown(Session.dataFolder))) + "\n" + qsTrId("backups are in").arg(Translator.isolated(Files.shown(Session.backupsFolder)))
        color: Theme.soft
        font.pixelSize: Theme.controlSize
    }
}
