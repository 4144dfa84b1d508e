import Talvoro.Ui

/// A payment method with what it does at the till.
RecordCell {
    id: root

    component Mark: Icon { color: Theme.soft }

    icon.name: PaymentIcons.nameOf(model.icon)

    Mark { visible: root.model.showInMainWindow === true; name: "eye" }
    Mark { visible: root.model.clientRequired === true; name: "user" }
    Mark { visible: root.model.openDrawer === true; name: "cash-register" }
    Mark { visible: root.model.printReceipt === true; name: "receipt" }
}
