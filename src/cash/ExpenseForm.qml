import QtQuick
import Talvoro.Catalogue
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add expense")
    editTitle: qsTrId("edit expense")

    FormText { key: "title"; title: qsTrId("title"); mandatory: true }
    FormPicker { key: "category"; title: qsTrId("category"); list: Session.lists.expenseCategories }
    FormPicker {
        id: voucher

        key: "voucher"
        title: qsTrId("paymentOut")
        mandatory: true
        list: Session.lists.documents
        byId: true
        where: ({ types: ["PaymentOut"], deleteStatus: "undeleted" })
        nameOf: record => DocumentTypes.titleOf(record)
        buttons: IconButton {
            visible: Session.lists.documents.canAdd
            icon { name: "plus"; width: 24; color: Theme.primary }
            text: qsTrId("add")
            onClicked: Forms.show("Documents/VoucherDialog", {}, record => {
                voucher.edit(record.id)
                date.focusEditor()
            })
        }
    }
    FormField {
        id: date

        key: "createdAt"
        title: qsTrId("Created at")

        DateTimeField {
            firstDate: new Date(1970, 0, 1)
            lastDate: new Date()
            value: date.value ? new Date(date.value) : null
            onEdited: value => date.edit(value ?? new Date())
        }
    }
    FormTags { key: "tags"; title: qsTrId("tags"); suggest: (typed, found) => knownTags.find(typed, found) }
    FormField {
        id: description

        key: "description"
        title: qsTrId("description")

        TextArea { text: description.value ?? ""; onTextEdited: description.edit(text) }
    }
    TagSuggestions { id: knownTags }
}
