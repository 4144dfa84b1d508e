import QtQuick
import Talvoro.Session
import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add paymentMethod")
    editTitle: qsTrId("edit paymentMethod")

    FormField {
        id: icon

        key: "icon"
        title: qsTrId("icon ...")

        Icon { anchors.left: parent.left; name: PaymentIcons.nameOf(icon.value); style: "duotone"; size: Theme.rowHeight; color: Theme.primary }
    }
    FormText { key: "title"; title: qsTrId("payment method title"); mandatory: true; translated: true }
    FormText { key: "shortcut"; title: qsTrId("shortcut key") }
    FormNumber { key: "position"; title: qsTrId("order") }
    FormPicker { key: "supportedFundAccounts"; title: qsTrId("supported fund accounts"); list: Session.lists.fundAccounts; several: true }
    FormSwitch { key: "enabled"; title: qsTrId("enable/disable payment method"); yesText: qsTrId("enable"); noText: qsTrId("disable"); noTone: Theme.bad }
    FormSwitch { key: "openDrawer"; title: qsTrId("open cash drawer when this Payment Method triggered"); yesText: qsTrId("open"); noText: qsTrId("don't open") }
    FormSwitch { key: "showInMainWindow"; title: qsTrId("show this payment method in main window"); yesText: qsTrId("show"); noText: qsTrId("don't show") }
    FormSwitch { key: "clientRequired"; title: qsTrId("is documents client required when this payment method triggered"); yesText: qsTrId("client required"); noText: qsTrId("client not required") }
    FormSwitch { key: "printReceipt"; title: qsTrId("do you want to print receipt when this payment method triggered"); yesText: qsTrId("print receipt"); noText: qsTrId("don't print receipt") }
}
