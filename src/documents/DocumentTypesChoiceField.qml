import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The types of documents that a filter lets through. The `id` of a picked one is what its documents are stored with.
RecordPicker {
    label: qsTrId("document types")
    list: Session.lists.documentTypes
    several: true
}
