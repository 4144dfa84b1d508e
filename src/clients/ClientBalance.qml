import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What the shop owes a client, or with a minus what he owes it, for those who may see that.
Balance {
    required property var client ///< the row's `model`
    property bool inLine: false  ///< with the balances above and below

    visible: Session.rights.canShowClientsBalance === true
    value: client.balance
    error: client.balanceError ?? ""
    currency: (LayoutMirroring.enabled ? Session.settings.currencySymbol : Session.settings.currencyCode) ?? ""
    places: inLine ? client.balancePlaces : 1
    decimals: inLine ? client.balanceDecimals : digits.length
}
