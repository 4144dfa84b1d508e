import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// A client. Pickers show him without what can be done to him.
RecordRow {
    id: root

    readonly property bool onPage: rows?.selection === Session.lists.clients.selection
    readonly property bool paidHere: onPage && (selected || balance.width + payment.width + Theme.controlHeight <= tailRoom) ///< else from the menu

    implicitHeight: (onPage || note !== "" ? 64 : Theme.rowHeight) + 1
    note: {
        const kind = model.isCustomer && model.isSupplier ? qsTrId("supplier & customer") : model.isCustomer ? qsTrId("customer") : model.isSupplier ? qsTrId("supplier") : ""
        return [kind, model.number ? Translator.isolated(model.number) : ""].filter(text => text).join("   -   ") // the number tells two of one name apart
    }
    lead: Avatar {
        visible: root.onPage
        width: 40
        height: 40
        name: root.model.name ?? ""
        picture: Files.urlOf(root.model.profileImage ?? "")
        selected: root.selected
    }
    tail: [
        ClientBalance {
            id: balance

            anchors.verticalCenter: parent.verticalCenter
            client: root.model
            selected: root.selected
            inLine: true
        },
        Item {
            id: payment

            visible: root.paidHere
            width: 108
            height: Theme.rowHeight

            PayClientButton { anchors { left: parent.left; leftMargin: 12 } width: parent.width - 16; row: root; client: root.model }
        },
        ClientMenuButton { visible: root.onPage && offered; anchors.verticalCenter: parent.verticalCenter; client: root.model; icon.color: root.selected ? Theme.primaryInk : Theme.ink }
    ]
}
