import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The money in a fund account, for those who may see it.
Row {
    id: root

    required property var account ///< the row's `model`
    property bool selected: false
    property bool inLine: false   ///< with the balances above and below

    readonly property bool known: account.balance !== undefined
    readonly property bool failed: !known && (account.balanceError ?? "") !== ""
    readonly property string digits: Numbers.formatNumberTrimmed(account.balance ?? 0).split(".")[1] ?? "" ///< after the point
    readonly property color color: selected ? Theme.primaryInk : account.balance > 0 ? Theme.good : Theme.bad
    readonly property font font: Qt.font({ family: Theme.fontFamily, pixelSize: Theme.textSize, weight: Font.Bold })
    readonly property string currency: (LayoutMirroring.enabled ? Session.settings.currencySymbol : Session.settings.currencyCode) ?? ""

    visible: Session.rights.canShowFundBalance === true
    spacing: 5

    Figure {
        visible: root.known
        value: root.account.balance ?? 0
        places: root.inLine ? root.account.balancePlaces : 1
        decimals: root.inLine ? root.account.balanceDecimals : root.digits.length
        font: root.font
        color: root.color
    }
    Label { visible: root.known && root.currency !== ""; text: root.currency; font: root.font; color: root.color }
    Spinner { visible: !root.known && !root.failed; color: root.color }
    IconButton { visible: root.failed; icon { name: "warning-circle"; color: root.color } text: root.account.balanceError ?? ""; onClicked: Messages.showMessageDialog(text) }
}
