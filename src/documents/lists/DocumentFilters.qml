import Talvoro.Session
import Talvoro.Ui

/// What documents a list shows. Its fields are those of a `DocumentFilter`.
FilterForm {
    id: root

    buttons: Button {
        text: qsTrId("reset")
        icon.name: "arrows-clockwise"
        enabled: Object.keys(root.filters).length > 0
        implicitHeight: Theme.rowHeight
        onClicked: root.answer({})
    }

    FormChoice {
        key: "deleteStatus"
        wide: true
        title: qsTrId("show deleted documents")
        options: [{ text: qsTrId("unDeleted"), value: undefined }, { text: qsTrId("both"), value: "notSpecified" }, { text: qsTrId("deleted"), value: "deleted" }]
    }
    FormPeriod {}
    FormShift {}
    FormPicker { key: "clients"; title: qsTrId("clients"); list: Session.lists.clients; several: true; byId: true }
    FormPicker { key: "users"; title: qsTrId("users"); list: Session.lists.users; several: true; byId: true }
    FormPicker { key: "types"; title: qsTrId("document types"); list: Session.lists.documentTypes; several: true; byId: true }
    FormPicker { key: "items"; title: qsTrId("items"); list: Session.lists.items; several: true; byId: true }
    FormPicker { key: "methods"; title: qsTrId("payment methods"); list: Session.lists.paymentMethods; several: true; byId: true; unusedToo: true }
    FormNumber { key: "documentNumber"; title: qsTrId("document number") }
    FormText { key: "externalNumber"; title: qsTrId("external number"); leftToRight: true }
}
