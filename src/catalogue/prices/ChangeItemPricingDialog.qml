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
        editor.set("items", editor.value("items").map(item => Object.assign({}, item, { costPrice: item[cost] }))) // at one go: there may be hundreds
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
        delegate: ComponentLoader { // made when it first comes into view
            id: place

            required property int index
            readonly property SectionFlow form: parent as SectionFlow
            readonly property Flickable view: form?.parent?.parent as Flickable
            readonly property real begin: Math.max(y, index * Theme.rowHeight) ///< its place, before it has one
            readonly property bool near: view !== null && begin < view.contentY + view.height + 200 && begin + height > view.contentY - 200

            width: form?.width ?? 0
            height: item ? item.implicitHeight : Theme.rowHeight + 1
            onNearChanged: if (place.near && !place.component) place.component = priced

            Component {
                id: priced

                PricedItem { form: place.form; index: place.index; costs: root.costs; costEditable: root.costEditable; opened: root.items.length <= 5 }
            }
        }
    }
}
