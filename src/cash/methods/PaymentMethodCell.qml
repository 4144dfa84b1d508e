pragma ComponentBehavior: Bound

import QtQml
import QtQuick
import Talvoro.Ui

/// A payment method with what it does at the till.
RecordCell {
    id: root

    component Mark: Icon {
        id: mark

        required property string meaning

        color: Theme.soft
        Accessible.ignored: false
        Accessible.role: Accessible.Graphic
        Accessible.name: meaning

        HoverHandler { id: pointer }
        Instantiator {
            active: pointer.hovered
            delegate: ToolTip { parent: mark; text: mark.meaning; visible: true }
        }
    }

    icon.name: PaymentIcons.nameOf(model.icon)

    marks: [
        Mark { visible: root.model.showInMainWindow === true; name: "eye"; meaning: qsTrId("show this payment method in main window") },
        Mark { visible: root.model.clientRequired === true; name: "user"; meaning: qsTrId("client is mandatory") },
        Mark { visible: root.model.openDrawer === true; name: "cash-register"; meaning: qsTrId("open cash drawer when this Payment Method triggered") },
        Mark { visible: root.model.printReceipt === true; name: "receipt"; meaning: qsTrId("print receipt") }
    ]
}
