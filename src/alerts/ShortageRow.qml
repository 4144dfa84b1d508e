import Talvoro.Ui

/// A shortage with what is said about it below.
RecordRow { note: (model.description ?? "").replace(/\n/g, " ") }
