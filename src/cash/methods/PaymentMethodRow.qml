import Talvoro.Ui

/// A payment method.
RecordRow {
    icon.name: PaymentIcons.nameOf(model.icon)
}
