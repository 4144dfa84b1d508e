import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What the shop says about itself on its papers.
RecordPage {
    id: root

    title: qsTrId("settings.sections.companyInfo")
    list: Session.lists.company
    editedText: qsTrId("edit successfully")

    FormArea {
        anchors.fill: parent
        pairedFrom: 500
        editor: root.editor

        FormPicture { key: "logoUri"; wide: true; emptyText: qsTrId("Logo"); whole: true }
        FormText { key: "name"; title: qsTrId("company name") }
        FormText { key: "tel"; title: qsTrId("tel"); digits: true; leftToRight: true }
        FormText { key: "email"; title: qsTrId("email") }
        FormText { key: "website"; title: qsTrId("webSite") }
        AddressFields { countries: Session.lists.countries }
    }
}
