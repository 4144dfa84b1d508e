import QtQuick
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// The ways to pay. Each click adds a payment to the voucher.
FocusScope {
    id: root

    required property OpenDocument document
    readonly property RecordList list: Session.lists.paymentMethods
    signal chosen() ///< just before the payment is there

    function pay(id: string) {
        const method = root.list.record(id)
        root.chosen()
        root.document.payBy(method)
    }

    Button {
        id: adding

        visible: root.list.canAdd
        anchors { left: parent.left; right: parent.right; top: parent.top; leftMargin: 8; rightMargin: 8 }
        height: visible ? Theme.toolbarHeight : 0
        kind: Button.Quiet
        icon.name: "plus"
        text: qsTrId("add payment method")
        onClicked: Forms.open(root.list, "", null)
    }
    Rule { id: line; anchors { left: parent.left; right: parent.right; top: adding.bottom } }
    RecordsView {
        anchors { left: parent.left; right: parent.right; top: line.bottom; bottom: parent.bottom }
        focus: true
        enabled: root.document.editable
        list: root.list
        several: false
        viewType: "grid"
        onViewTypeChosen: type => viewType = type
        onOpened: id => root.pay(id)
        selection: Selection {
            id: picked

            list: root.list
            onChanged: {
                if (picked.count === 0)
                    return
                const id = picked.ids[0]
                picked.clearSelection()
                root.pay(id)
            }
        }
    }
}
