import QtQuick
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui

/// The settings of the shop. Nothing that is chosen here holds before it is saved.
RecordPage {
    id: root

    title: qsTrId("settings.sections.generalSettings")
    list: Session.lists.settings

    Tabs {
        anchors.fill: parent
        focus: true

        GeneralTab { editor: root.editor }
        HardwareTab { editor: root.editor }
        SalesTab { editor: root.editor }
        SoundsTab { editor: root.editor }
    }
}
