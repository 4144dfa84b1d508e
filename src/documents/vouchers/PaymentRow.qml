import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// A payment of a voucher: how much, by which method, into or out of which account.
Item {
    id: root

    required property OpenDocument document
    required property int index
    required property var model
    readonly property bool roomy: width >= 640

    function focusValue() { field.forceActiveFocus(Qt.TabFocusReason) }
    /// Not what is being typed: "2." must not become "2".
    function showValue() {
        if (Numbers.parseDecimal(field.text) !== root.model.value)
            field.text = Numbers.formatNumberTrimmed(root.model.value, 3)
    }

    implicitHeight: (roomy ? 64 : 112) + 1
    Component.onCompleted: root.showValue()

    Connections {
        target: root.document

        function onFiguresChanged() { if (!field.activeFocus) root.showValue() }
    }
    Icon { id: picture; anchors { left: parent.left; leftMargin: 16; verticalCenter: name.verticalCenter } name: PaymentIcons.nameOf(root.model.method.icon); color: Theme.primary }
    Label {
        id: name

        anchors { left: picture.right; leftMargin: 12; right: root.roomy ? fields.left : parent.right; rightMargin: 16; top: parent.top }
        height: root.roomy ? parent.height : 48
        text: qsTrId(root.model.method.title)
        font { pixelSize: Theme.textSize; weight: Font.Bold }
    }
    Row {
        id: fields

        anchors { right: parent.right; rightMargin: 8; bottom: parent.bottom; bottomMargin: 9 }
        width: Math.min(500, parent.width - 24)
        spacing: 12

        TextField {
            id: field

            width: Math.floor((parent.width - 64) * 0.4)
            content: TextField.Decimal
            decimals: 3
            label: qsTrId("value")
            enabled: root.document.editable
            onTextEdited: {
                const value = text === "" ? 0 : Numbers.parseDecimal(text)
                if (!isNaN(value))
                    root.document.setPaymentValue(root.index, value)
            }
            onEditingFinished: root.showValue()
        }
        RecordPicker {
            width: Math.floor((parent.width - 64) * 0.6)
            label: root.document.hasToFundAccount ? qsTrId("fromFundAccount") : qsTrId("fund account")
            list: Session.lists.fundAccounts
            clearable: false
            enabled: root.document.editable
            where: ({ id: root.model.method.supportedFundAccounts.map(account => account.id).filter(id => id !== root.document.toFundAccount.id) })
            records: root.model.fundAccount.id ? [root.model.fundAccount] : []
            onPicked: records => root.document.setPaymentAccount(root.index, records[0])
        }
        IconButton {
            anchors.verticalCenter: parent.verticalCenter
            enabled: root.document.editable
            icon { name: "x"; color: Theme.bad }
            text: qsTrId("delete")
            onClicked: root.document.removePayment(root.index)
        }
    }
    Rule { anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: 16; rightMargin: 16 } }
}
