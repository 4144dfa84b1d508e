import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui

/// Stands there for as long as a kitchen hasn't got an order, and takes no room else.
Rectangle {
    visible: Session.settings.enableKitchenConfirm && Printing.waitingOrders !== ""
    height: visible ? Math.max(told.height, again.height) + 16 : 0
    radius: Theme.controlRadius
    color: Theme.sheet
    border { width: 1; color: Theme.bad }

    Icon { id: mark; anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter } name: "warning-circle"; size: 22; color: Theme.bad }
    Label {
        id: told

        anchors { left: mark.right; leftMargin: 8; right: again.left; rightMargin: 8; verticalCenter: parent.verticalCenter }
        text: Translator.filled(qsTrId("The kitchen still waits for: {orders}"), { orders: Printing.waitingOrders })
        wrapMode: Text.Wrap
        maximumLineCount: 3
        Accessible.role: Accessible.AlertMessage
    }
    Button {
        id: again

        anchors { right: parent.right; rightMargin: 8; verticalCenter: parent.verticalCenter }
        icon.name: "printer"
        text: qsTrId("Send again")
        onClicked: Printing.printWaitingOrders()
    }
}
