import QtQuick
import Talvoro.Ui

/// Money that somebody has or owes, with its currency: green above nothing, red below. In a list that gives its `places` and
/// `decimals`, balances stand in line.
Row {
    id: root

    property var value            ///< undefined until it is known
    property string error         ///< why it isn't
    property string currency: Theme.currencySign
    property bool selected: false ///< lies on a selected row
    property int places: 1
    property int decimals: digits.length

    readonly property bool known: value !== undefined
    readonly property bool failed: !known && error !== ""
    readonly property string digits: Numbers.formatNumberTrimmed(value ?? 0).split(".")[1] ?? "" ///< after the point
    property color color: selected ? Theme.primaryInk : value > 0 ? Theme.good : value < 0 ? Theme.bad : Theme.ink
    readonly property font font: Qt.font({ family: Theme.fontFamily, pixelSize: Theme.textSize, weight: Font.Bold })

    spacing: 5

    Figure { visible: root.known; value: root.value ?? 0; places: root.places; decimals: root.decimals; font: root.font; color: root.color }
    Label { visible: root.known && text !== ""; text: root.currency; font: root.font; color: root.color }
    Spinner { visible: !root.known && !root.failed; color: root.color }
    IconButton { visible: root.failed; icon { name: "warning-circle"; color: root.color } text: root.error; onClicked: Messages.showMessageDialog(text) }
}
