pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A discount: a number, and whether it is a percentage or an amount of money.
///
/// `discount` has the keys of the record: `type` ("Percentage" or "Value"), `value` and `currency`. Every change is
/// reported as a new discount by `edited`; the field shows it once it is given back.
TextField {
    id: root

    property var discount: ({ type: "Percentage", value: 0 })
    signal edited(discount: var)

    readonly property string currencyText: discount.currency?.symbol || discount.currency?.code || qsTrId(discount.currency?.name ?? "") || Theme.currencySign || "$"

    function report(change: var) { root.edited(Object.assign({}, root.discount, change)) }
    /// A text that says the same number stays as it was typed, and so does one that is still to become a number, like ".".
    function showValue() {
        const typed = Numbers.parseDecimal(root.text)
        if (typed !== root.discount.value && !(root.activeFocus && (typed || 0) === root.discount.value))
            root.text = Numbers.formatTrimmedDecimal(root.discount.value, root.decimals)
    }

    component Segment: T.RadioButton {
        id: segment

        property string type
        property T.RadioButton other
        readonly property bool chosen: root.discount.type === type

        implicitWidth: Math.max(44, caption.implicitWidth + 12)
        implicitHeight: Theme.rowHeight
        topInset: 4
        bottomInset: 4
        checked: chosen
        autoExclusive: false // the discount says which one holds
        focusPolicy: chosen ? Qt.TabFocus : Qt.NoFocus // Tab stops once
        Accessible.name: text
        Keys.forwardTo: PressOnEnter { button: segment }
        Keys.onLeftPressed: segment.other.clicked()
        Keys.onRightPressed: segment.other.clicked()
        Keys.onPressed: event => event.accepted = event.key < Qt.Key_Escape && event.key !== Qt.Key_Space // else the field gets it
        onClicked: {
            root.report({ type: segment.type })
            root.forceActiveFocus(Qt.TabFocusReason) // the number comes next
        }

        background: Rectangle {
            radius: 3
            color: segment.chosen ? segment.enabled ? Theme.primary : Theme.rule : "transparent"

            HoverFace { control: segment; anchors.fill: parent; radius: parent.radius }
            FocusRing { control: segment; gap: -4; border.color: Theme.primaryInk } // Tab leads to the filled one
        }
        contentItem: Label {
            id: caption

            text: segment.text
            horizontalAlignment: Text.AlignHCenter
            font.weight: Font.Bold
            color: segment.chosen && segment.enabled ? Theme.primaryInk : Theme.soft
            Accessible.ignored: true
        }
    }

    content: TextField.Decimal
    decimals: 3
    onTextEdited: root.report({ value: Numbers.parseDecimal(root.text) || 0 })
    onDiscountChanged: root.showValue()
    onEditingFinished: root.showValue()
    Component.onCompleted: root.showValue()

    tail: [
        Segment { id: percentage; type: "Percentage"; text: "%"; other: amount },
        Segment { id: amount; type: "Value"; text: root.currencyText; other: percentage }
    ]
}
