import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What a sale starts with, and what happens around it.
FormTab {
    title: qsTrId("Sales & Workflow")
    icon: "cash-register"

    FormPicker { key: "defaultPrice"; title: qsTrId("default price"); list: Session.lists.prices; byId: true }
    FormPicker { key: "defaultInventory"; title: qsTrId("default inventory"); list: Session.lists.inventories; byId: true; clearable: false }
    FormPicker { key: "defaultPaymentMethod"; title: qsTrId("default payment method"); list: Session.lists.paymentMethods; byId: true }
    FormPicker { key: "defaultFundAccount"; title: qsTrId("default fund account"); list: Session.lists.fundAccounts; byId: true }
    FormCombo {
        key: "defaultPricingOption"
        title: qsTrId("Default cost pricing")
        options: [
            { text: qsTrId("Average cost"), value: "averageCost" },
            { text: qsTrId("Previous cost"), value: "previousCost" },
            { text: qsTrId("New cost"), value: "newCost" }
        ]
    }
    FormSwitch { key: "numberItemsInReports"; title: qsTrId("Number items in reports"); yesText: qsTrId("enable"); noText: qsTrId("disable") }
    FormSwitch { key: "enableKitchenConfirm"; title: qsTrId("enableKitchenConfirm"); yesText: qsTrId("enable"); noText: qsTrId("disable") }
    FormSwitch { key: "showBillNumber"; title: qsTrId("bill_Number_option"); yesText: qsTrId("show"); noText: qsTrId("don't show") }
    FormSwitch { key: "showOrderNumber"; title: qsTrId("order_Number_option"); yesText: qsTrId("show"); noText: qsTrId("don't show") }
    FormSwitch { key: "printBillDirectly"; title: qsTrId("Print bill directly after pay"); yesText: qsTrId("enable"); noText: qsTrId("disable") }
    FormSwitch {
        key: "showSuccessMessage"
        title: qsTrId("Show saved bill success message with print option")
        yesText: qsTrId("enable")
        noText: qsTrId("disable")
    }
    FormSwitch { key: "enableDrawerButton"; title: qsTrId("enableDrawerButton"); yesText: qsTrId("enable"); noText: qsTrId("disable") }
    FormSwitch { key: "showItemsQuantities"; title: qsTrId("showItemsQuantities"); yesText: qsTrId("enable"); noText: qsTrId("disable") }
    FormSwitch { key: "askForNegativeQuantitySales"; title: qsTrId("ask about sale in negative quantities"); yesText: qsTrId("ask"); noText: qsTrId("don't ask") }
    FormSwitch { key: "debtAllowed"; title: qsTrId("debtAllowed"); yesText: qsTrId("allow"); noText: qsTrId("deny") }
}
