import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Holds documents in a form: one, or `several`. With `adding` a new payment voucher can be made for it.
RecordPicker {
    id: root

    property bool adding: false

    label: several ? qsTrId("documents") : qsTrId("document")
    list: Session.lists.documents
    nameOf: record => DocumentTypes.titleOf(record)
    tail: IconButton {
        visible: root.adding && root.list.canAdd
        icon { name: "plus"; width: 24; color: Theme.primary }
        text: qsTrId("add")
        onClicked: Forms.show("Documents/VoucherDialog", {}, record => root.picked(root.several ? root.records.concat(record) : [record]))
    }
}
