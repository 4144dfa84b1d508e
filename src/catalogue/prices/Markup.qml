import QtQuick
import Talvoro.Lists
import Talvoro.Ui

/// What the price of a row earns on the item's cost, in percent of it. Typing it changes the price.
FormField {
    id: root

    property real cost
    readonly property RecordValue discount: RecordValue { editor: root.editor; path: root.form?.pathOf("discount") ?? "" }
    readonly property real markup: Prices.markup(Prices.afterDiscount(value ?? 0, discount.value), cost)
    readonly property bool known: cost > 0
    readonly property color tone: markup > 0 ? Theme.good : Theme.bad

    key: "value"
    title: qsTrId("Markup")

    NumberField {
        decimals: 3
        enabled: root.known
        number: root.known ? root.markup : null
        suffix: root.known ? "" : "---"
        kept: true
        onNumberEdited: number => root.edit(Prices.forNet(Prices.forMarkup(number, root.cost), root.discount.value))
        tail: Row {
            visible: root.known
            anchors.verticalCenter: parent?.verticalCenter
            rightPadding: 8

            Label { text: "%"; color: root.tone }
            Icon { visible: root.markup !== 0; name: root.markup > 0 ? "arrow-up" : "arrow-down"; color: root.tone }
        }
    }
}
