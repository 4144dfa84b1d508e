import Talvoro.Ui

/// A group with those above it.
PathRow {
    changeable: false
    warning: model.deletedAt ? qsTrId("deleted") : ""
}
