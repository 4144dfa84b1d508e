pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// An item whose cost and prices are to be decided. A long purchase shows only the names until one is opened.
Item {
    id: root

    required property SectionFlow form
    required property int index
    required property var costs ///< that can be chosen, with `text` and `value`
    required property bool costEditable
    property bool opened: false

    readonly property string path: "items." + index
    readonly property RecordValue stored: RecordValue { editor: root.form?.editor ?? null; path: root.path }
    readonly property var item: stored.value ?? ({})
    readonly property real cost: item.costPrice ?? 0

    implicitHeight: heading.height + content.height

    ListRow {
        id: heading

        width: parent.width
        text: root.item.name ?? ""
        font.weight: Font.Bold
        lead: Icon { name: root.opened ? "caret-up" : "caret-down"; color: Theme.primary }
        onClicked: root.opened = !root.opened
        onDoubleClicked: root.opened = !root.opened
        tail: Label { visible: Session.rights.canShowCostPrices === true; rightPadding: 12; text: qsTrId("cost price") + ": " + Numbers.formatNumberTrimmed(root.cost, 3); color: Theme.soft }
    }
    ComponentLoader {
        id: content

        anchors { top: heading.bottom; left: parent.left; right: parent.right }
        height: item ? item.implicitHeight : 0
        component: root.opened ? figures : null
    }
    Component {
        id: figures

        SectionFlow {
            editor: root.form.editor
            path: root.path
            columns: 1

            FormField {
                id: cost

                visible: root.costEditable
                wide: true
                key: "costPrice"

                Grid {
                    id: costs

                    readonly property bool sideBySide: width >= 860 // else a chosen cost is cut off

                    width: (parent as SectionSlot).width
                    columns: sideBySide ? 2 : 1
                    spacing: 12

                    ChoiceBar {
                        width: costs.sideBySide ? costs.width - field.width - 12 : costs.width
                        options: root.costs.map(cost => ({ text: cost.text + " (" + Numbers.formatNumberTrimmed(root.item[cost.value], 3) + ")", value: root.item[cost.value] }))
                        value: cost.value
                        onChosen: chosen => cost.edit(chosen)
                    }
                    NumberField {
                        id: field

                        width: costs.sideBySide ? 130 : costs.width
                        label: qsTrId("cost price")
                        decimals: 3
                        suffix: Theme.currencySign
                        number: cost.value
                        kept: true
                        onNumberEdited: number => cost.edit(number)
                    }
                }
            }
            FormRows {
                visible: Session.rights.canShowSalePrices === true
                key: "salePriceList"
                title: qsTrId("sale prices")
                addText: ""
                delegate: FormRow {
                    id: price

                    readonly property RecordValue stored: RecordValue { editor: price.editor; path: price.path }

                    removable: false
                    enabled: Session.rights.canEditSalePrices === true
                    buttons: IconButton {
                        icon.name: "pencil-simple"
                        text: qsTrId("edit salePrice")
                        onClicked: Forms.show("Catalogue/SalePriceDialog", { price: price.stored.value, onlyAmounts: true }, changed => price.editor.set(price.path, changed))
                    }

                    NetPrice { title: qsTrId(price.stored.value?.price?.name ?? "") }
                    Markup { visible: Session.rights.canShowCostPrices === true; cost: root.cost }
                }
            }
        }
    }
}
