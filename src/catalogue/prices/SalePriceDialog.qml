import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// Edits a sale price of an item and answers it. Whoever has asked stores it.
DialogFrame {
    id: root

    required property var price
    property var taken: [] ///< ids of the price lists that the item's other prices stand in
    property bool onlyAmounts: false ///< the price stays in its list, with its minimum

    title: qsTrId("edit salePrice")
    acceptEnabled: editor.valid
    unsaved: editor.changed
    onAccepted: {
        const price = root.editor.values
        if (!limited.checked)
            price.minPrice = null
        root.answer(price)
    }

    editor: RecordEditor { id: editor; preset: root.price }

    FormField {
        id: priceList

        visible: !root.onlyAmounts
        key: "price"
        title: qsTrId("price list")
        mandatory: true

        PriceListPicker { priceList: root.editor.ready ? root.editor.value("price") : null; taken: root.taken; onChosen: list => priceList.edit(list) }
    }
    FormNumber { id: amount; key: "value"; title: qsTrId("value"); decimals: 3; suffix: Theme.currencySign; kept: true; focus: true }
    FormField {
        id: discount

        readonly property var none: ({ type: "Value", value: 0, currency: { name: Session.settings.currencyName, code: Session.settings.currencyCode, symbol: Session.settings.currencySymbol } })

        key: "discount"
        title: qsTrId("discount")
        problem: Numbers.roundTo3Decimals(Prices.afterDiscount(amount.value ?? 0, value)) < 0 ? qsTrId("It is not possible to enter a discount that makes the price value negative") : ""

        DiscountField { discount: discount.value ?? discount.none; error: discount.problem; onEdited: changed => discount.edit(changed) }
    }
    FormField {
        id: minimum

        visible: !root.onlyAmounts
        key: "minPrice"
        title: qsTrId("minimum price")

        Item {
            width: (parent as SectionSlot).width
            implicitHeight: Theme.rowHeight

            CheckRow {
                id: limited

                anchors.left: parent.left
                width: 44
                implicitHeight: Theme.rowHeight
                Accessible.name: qsTrId("minimum price")
                onToggled: if (checked) limit.forceActiveFocus(Qt.TabFocusReason)
                Component.onCompleted: checked = (root.price.minPrice ?? null) !== null
            }
            NumberField {
                id: limit

                anchors { left: limited.right; right: parent.right }
                hint: qsTrId("minimum price")
                enabled: limited.checked
                decimals: 3
                suffix: Theme.currencySign
                number: minimum.value
                onNumberEdited: number => minimum.edit(number)
            }
        }
    }
}
