import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// An expense with the day and the amount of it.
RecordRow {
    id: root

    text: Translator.isolated(model.displayText ?? "") + " - " + (model.createdAt ? Dates.formatDateTime(new Date(model.createdAt), Translator.locale, "E yyyy/MM/dd a HH:mm") : "")
    note: (model.description ?? "").replace(/\n/g, " ")
    warning: model.voucherProblem ?? ""
    tail: Balance {
        visible: Session.rights.canShowExpensesValue === true && !!root.model.voucher
        value: root.model.amount
        error: root.model.amountError ?? ""
        places: root.model.amountPlaces ?? 1
        decimals: root.model.amountDecimals ?? 0
        color: root.selected ? Theme.primaryInk : Theme.ink
    }
}
