pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Documents
import Talvoro.Ui

/// A voucher that is being edited: its header, a row for each payment, and the total.
FocusScope {
    id: root

    required property OpenDocument document

    ListView {
        id: payments

        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: foot.top }
        focus: true
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        model: root.document.payments
        T.ScrollBar.vertical: ScrollBar {}
        delegate: PaymentRow { document: root.document; width: payments.width }
    }
    Label {
        visible: payments.count === 0
        anchors.centerIn: payments
        text: qsTrId("payments not found")
        font.pixelSize: Theme.textSize
        color: Theme.soft
    }
    Connections {
        target: root.document.payments

        function onRowsInserted(parent: var, first: int) {
            payments.forceLayout()
            payments.positionViewAtIndex(first, ListView.Contain);
            (payments.itemAtIndex(first) as PaymentRow)?.focusValue()
        }
    }
    Item {
        id: foot

        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        height: 64

        Rule { anchors { left: parent.left; right: parent.right; top: parent.top } }
        Row {
            anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            spacing: 10

            Label { anchors.verticalCenter: parent.verticalCenter; text: qsTrId("total") + ":"; font { pixelSize: Theme.titleSize; weight: Font.Bold } }
            AmountView { anchors.verticalCenter: parent.verticalCenter; amount: root.document.total; inOneRow: true; font { family: Theme.fontFamily; pixelSize: Theme.figureSize; weight: Font.Bold } }
        }
    }
}
