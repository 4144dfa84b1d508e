import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What can be done to a client, from his row or tile.
MenuButton {
    id: root

    required property var client ///< the row's `model`
    readonly property bool documentsOffered: Session.rights.canShowDocuments === true
    readonly property bool offered: Session.lists.clients.canEdit || Session.lists.clients.canDelete || Session.lists.documents.canAdd || documentsOffered

    function entries(): var {
        const [list, id, name] = [Session.lists.clients, root.client.id, { name: root.client.name }]
        const pay = type => Forms.show("Documents/VoucherDialog", { type: type, client: list.record(id) })
        const entries = []
        if (list.canEdit)
            entries.push({ text: Translator.filled(qsTrId("edit {name}"), name), icon: "pencil-simple", choose: () => Forms.open(list, id) })
        if (root.documentsOffered)
            entries.push({ text: Translator.filled(qsTrId("documents of {name}"), name), icon: "files", choose: () => Forms.show("Documents/DocumentsDialog", { where: { clients: [id] }, title: name.name }) })
        if (Session.lists.documents.canAdd)
            entries.push({ text: Translator.filled(qsTrId("paymentIn for client {name}"), name), icon: "arrow-down-left", choose: () => pay("PaymentIn") },
                         { text: Translator.filled(qsTrId("paymentOut for client {name}"), name), icon: "arrow-up-right", choose: () => pay("PaymentOut") })
        if (list.canDelete)
            entries.push({ text: Translator.filled(qsTrId("delete {name}"), name), icon: "trash", choose: () => list.planRemoval([id]) })
        return entries
    }

    visible: offered
    text: qsTrId("show_menu")
}
