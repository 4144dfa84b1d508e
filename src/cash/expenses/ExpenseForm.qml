import QtQuick
import Talvoro.Catalogue
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

RecordForm {
    id: root

    readonly property var expenses: list
    property var payments: [] ///< ids of those that it had or made: one that it leaves behind has spent money on nothing
    readonly property bool mayCorrect: Session.lists.documents.canDelete && DocumentTypes.canShowSum("PaymentOut", true)

    /// By which a payment is known: what it comes to, for those who may know that.
    function nameOf(payment: var): string {
        const name = DocumentTypes.titleOf(payment)
        return DocumentTypes.canShowSum(payment.type, true) ? Translator.isolated(Numbers.formatTrimmedDecimal(payment.total)) + "   -   " + name : name
    }

    addTitle: qsTrId("add expense")
    editTitle: qsTrId("edit expense")
    onClosed: root.expenses.askForUnused(root.payments)
    Component.onCompleted: root.payments = [root.expenses.record(root.recordId).voucher ?? ""]

    FormText { id: purpose; key: "title"; title: qsTrId("title"); mandatory: true }
    FormPicker { key: "category"; title: qsTrId("category"); list: Session.lists.expenseCategories }
    FormPicker {
        id: voucher

        key: "voucher"
        title: qsTrId("amount, by its voucher")
        mandatory: true
        list: Session.lists.documents
        byId: true
        where: ({ types: ["PaymentOut"], deleteStatus: "undeleted", unLinkedVoucher: true, unlessOfExpense: root.recordId })
        emptyText: qsTrId("no free payment out")
        nameOf: root.nameOf
        footer: Label {
            visible: !Session.lists.documents.canAdd
            width: parent.width
            topPadding: 8
            text: Translator.filled(qsTrId("an amount can't be entered without the permission {right}"), { right: qsTrId("canAddDocuments") })
            wrapMode: Text.Wrap
            color: Theme.soft
        }
        buttons: Button {
            visible: Session.lists.documents.canAdd && (voucher.isEmpty || root.mayCorrect)
            kind: Button.Quiet
            icon.name: voucher.isEmpty ? "plus" : "pencil-simple"
            text: voucher.isEmpty ? qsTrId("enter the amount") : qsTrId("correct the amount")
            onClicked: {
                const corrected = voucher.value ?? ""
                Forms.show("Documents/VoucherDialog", { clientOffered: false, corrected: corrected }, record => {
                    if (corrected === "" || root.payments.includes(corrected)) // else it was there without this expense
                        root.payments.push(record.id)
                    voucher.edit(record.id)
                    if (root.recordId !== "")
                        root.expenses.refresh([root.recordId]) // which has the new payment already
                    purpose.isEmpty ? purpose.focusEditor() : root.leadToAccept()
                })
            }
        }
    }
    FormField {
        id: date

        key: "createdAt"
        title: qsTrId("Created at")

        DateTimeField {
            firstDate: new Date(1970, 0, 1)
            value: date.value ? new Date(date.value) : null
            onEdited: value => date.edit(value ?? new Date())
        }
    }
    FormTags { key: "tags"; title: qsTrId("tags"); suggest: (typed, found) => knownTags.find(typed, found) }
    FormTextArea { key: "description"; title: qsTrId("description") }
    TagSuggestions { id: knownTags }
}
