import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The money in a fund account, for those who may see it.
Balance {
    required property var account ///< the row's `model`
    property bool inLine: false   ///< with the balances above and below

    visible: Session.rights.canShowFundBalance === true
    value: account.balance
    error: account.balanceError ?? ""
    currency: (LayoutMirroring.enabled ? Session.settings.currencySymbol : Session.settings.currencyCode) ?? ""
    places: inLine ? account.balancePlaces : 1
    decimals: inLine ? account.balanceDecimals : digits.length
}
