pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Catalogue
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// What the items of a purchase cost from now on, and what they are sold for.
DialogFrame {
    id: root

    required property var items ///< a `PricingProposal` each
    readonly property bool costEditable: Session.rights.canEditItemCost === true && Session.rights.canShowCostPrices === true
    readonly property var costs: [
        { text: qsTrId("Average cost"), value: "averageCost" }, { text: qsTrId("Previous cost"), value: "previousCost" }, { text: qsTrId("New cost"), value: "newCost" }
    ]

    function chooseForAll(cost: string) {
        everywhere.value = cost
        for (let i = 0; i < root.items.length; ++i)
            editor.set("items." + i + ".costPrice", root.items[i][cost])
    }

    title: qsTrId("Change item pricing")
    width: 2 * Math.round(Math.min(roomWidth, 800) / 2)
    height: 2 * Math.round(Math.min(roomHeight, 600) / 2)
    acceptText: qsTrId("Apply")
    busy: pricing.saving
    unsaved: editor.changed
    onAccepted: pricing.save(editor.value("items"))

    editor: RecordEditor { id: editor; preset: ({ items: root.items }) }

    PurchasePricing { id: pricing; onSaved: root.close(); onFailed: message => Messages.showErrorToast(message) }
    Section {
        visible: root.costEditable
        wide: true
        title: qsTrId("Apply to all")

        ChoiceBar { id: everywhere; options: root.costs; value: Session.settings.defaultPricingOption; onChosen: cost => root.chooseForAll(cost) }
    }
    Repeater {
        model: root.items.length
        delegate: PricedItem { costs: root.costs; costEditable: root.costEditable; opened: root.items.length <= 5 }
    }
}
