import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Begins the payment that would settle a client's balance, while there is one.
Button {
    id: root

    required property ViewRow row
    required property var client ///< the row's `model`

    readonly property bool owes: client.balance < 0
    readonly property bool offered: (client.balance ?? 0) !== 0

    onOfferedChanged: if (!root.offered) root.row.takeFocusFrom(root)
    visible: offered
    enabled: Session.lists.documents.canAdd
    implicitHeight: Theme.rowHeight
    text: owes ? qsTrId("receive") : qsTrId("pay")
    textColor: row.selected ? Theme.ink : Theme.primary
    edgeColor: Theme.primary
    onClicked: Forms.show("Documents/VoucherDialog", { type: root.owes ? "PaymentIn" : "PaymentOut", client: Session.lists.clients.record(root.client.id) })
}
