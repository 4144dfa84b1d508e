import QtQuick
import Talvoro.Lists
import Talvoro.Ui

/// What the price of a row comes to after its discount. Typing it changes the price before.
FormField {
    id: root

    readonly property RecordValue discount: RecordValue { editor: root.editor; path: root.form?.pathOf("discount") ?? "" }
    readonly property real full: value ?? 0
    readonly property real net: Prices.afterDiscount(full, discount.value)

    key: "value"
    title: qsTrId("price")

    NumberField {
        decimals: 3
        number: root.net
        suffix: Theme.currencySign
        kept: true
        onNumberEdited: number => root.edit(Prices.forNet(number, root.discount.value))
        tail: Label {
            visible: root.net !== root.full
            anchors.verticalCenter: parent?.verticalCenter
            rightPadding: 8
            text: Numbers.formatNumberTrimmed(root.full, 3)
            font { pixelSize: Theme.hintSize; strikeout: true }
            color: Theme.bad
        }
    }
}
