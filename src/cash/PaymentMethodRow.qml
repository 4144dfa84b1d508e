import Talvoro.Ui

/// A payment method. One that is switched off can be chosen on the methods' own page, not in a picker.
RecordRow {
    icon.name: PaymentIcons.nameOf(model.icon)
    enabled: model.enabled !== false || rows.selection === rows.list.selection
}
