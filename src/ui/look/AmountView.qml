import QtQuick
import Talvoro.Ui

/// An amount of money with its currency. With a discount the full amount stands struck through before what is left of it.
Grid {
    id: root

    property real amount
    property var discount: null ///< with the keys of the record: `type` and `value`
    property int decimals: 3
    property bool selected: false ///< lies on a selected row
    property bool inOneRow: false
    property font font: Qt.font({ family: Theme.fontFamily, pixelSize: Theme.controlSize, weight: Font.Bold })
    property color color: Theme.ink

    readonly property real net: discount ? Prices.afterDiscount(amount, discount) : amount
    readonly property string text: textOf(net)
    readonly property real rowWidth: now.implicitWidth + (before.visible ? before.implicitWidth + 8 : 0) ///< that it needs `inOneRow`

    function textOf(amount: real): string { return Numbers.withUnit(amount, decimals, Theme.currencySign) }

    columns: inOneRow && before.visible ? 2 : 1 // a column without an item keeps its space
    spacing: inOneRow ? 8 : 0
    horizontalItemAlignment: Grid.AlignHCenter
    verticalItemAlignment: Grid.AlignVCenter

    Label { id: before; visible: root.net < root.amount; text: root.textOf(root.amount); font { family: root.font.family; pixelSize: Theme.hintSize; strikeout: true } color: root.selected ? Theme.primaryInk : Theme.bad }
    Label { id: now; text: root.text; font: root.font; color: root.selected ? Theme.primaryInk : root.net < root.amount ? Theme.good : root.color }
}
