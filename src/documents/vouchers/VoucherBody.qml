pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Documents
import Talvoro.Ui

/// A voucher that is being edited: its header, a row for each payment, and the total.
FocusScope {
    id: root

    required property OpenDocument document
    property alias clientOffered: header.clientOffered
    readonly property alias clientField: header.clientField

    Component.onCompleted: { // no keys lead anywhere in a list without payments
        if (root.document.headerExpanded && root.document.payments.rowCount() === 0)
            header.focus = true
    }

    BillHeader { id: header; document: root.document; anchors { left: parent.left; right: parent.right } }
    Rule { id: line; anchors { top: header.bottom; left: parent.left; right: parent.right } }
    Label {
        id: debt

        readonly property real balance: root.document.clientBalance ?? 0

        visible: root.document.clientBalance !== undefined
        anchors { left: parent.left; leftMargin: 16; right: parent.right; rightMargin: 16; top: line.bottom }
        height: visible ? Theme.rowHeight : 0
        text: Translator.filled(balance < 0 ? qsTrId("{client} owes {amount}") : balance > 0 ? qsTrId("{client} is owed {amount}") : qsTrId("{client} owes nothing"),
                                { client: root.document.client.name ?? "", amount: Numbers.withUnit(Math.abs(balance), 3, Theme.currencySign) })
        font { pixelSize: Theme.textSize; weight: Font.Bold }
        color: balance < 0 ? Theme.bad : balance > 0 ? Theme.good : Theme.soft
    }
    ListView {
        id: payments

        anchors { left: parent.left; right: parent.right; top: debt.bottom; bottom: foot.top }
        focus: true
        clip: true
        Accessible.role: Accessible.List
        boundsBehavior: Flickable.StopAtBounds
        model: root.document.payments
        T.ScrollBar.vertical: ScrollBar {}
        delegate: PaymentRow { document: root.document; width: payments.width }
    }
    Connections {
        target: root.document.payments

        function onRowsInserted() { added.restart() }
    }
    Timer { // once the view has it, too: whoever adds a payment goes on with its value
        id: added

        interval: 0
        onTriggered: {
            payments.forceLayout()
            payments.positionViewAtEnd();
            (payments.itemAtIndex(payments.count - 1) as PaymentRow)?.focusValue()
        }
    }
    Label {
        visible: payments.count === 0
        anchors.centerIn: payments
        text: qsTrId("payments not found")
        font.pixelSize: Theme.textSize
        color: Theme.soft
    }
    Item {
        id: foot

        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        height: Theme.rowHeight + 24

        Rule { anchors { left: parent.left; right: parent.right; top: parent.top } }
        TextField {
            anchors { left: parent.left; leftMargin: 16; right: sum.left; rightMargin: 24; verticalCenter: parent.verticalCenter }
            label: qsTrId("notes")
            text: root.document.notes
            enabled: root.document.editable
            onTextEdited: root.document.notes = text
        }
        Row {
            id: sum

            anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            spacing: 10

            Label { anchors.verticalCenter: parent.verticalCenter; text: qsTrId("total") + ":"; font { pixelSize: Theme.titleSize; weight: Font.Bold } }
            AmountView { anchors.verticalCenter: parent.verticalCenter; amount: root.document.total; inOneRow: true; font { family: Theme.fontFamily; pixelSize: Theme.figureSize; weight: Font.Bold } }
        }
    }
}
