pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Spreads what a bill comes to over several payment methods. It answers the `payments`, and whether they give `change`.
DialogFrame {
    id: root

    property real total
    property bool paysBack: false ///< the shop gives the money
    property var offered: [] ///< a payment of 0 by each method
    property var payments: offered
    readonly property string restName: rest >= 0 ? qsTrId("still to pay") : paysBack ? qsTrId("change to take") : qsTrId("change to give")
    readonly property real rest: Numbers.roundTo3Decimals(payments.reduce((rest, payment) => rest - payment.value, total))

    onRestChanged: if (root.opened) Platform.announce(root.restName + " " + Numbers.formatNumberTrimmed(Math.abs(root.rest), 3))

    function edit(row: int, change: var) { root.payments = root.payments.map((payment, i) => i === row ? Object.assign({}, payment, change) : payment) }
    function finish(givesChange: bool) { root.answer({ payments: root.payments, change: givesChange }) }
    function askAboutChange() {
        const amount = Numbers.withUnit(-root.rest, 3, Theme.currencySign)
        const change = root.paysBack ? qsTrId("take it as change") : qsTrId("give it as change")
        const answers = [{ text: change, icon: "coins", colour: "good", enter: true }, { text: qsTrId("cancel"), icon: "x", colour: "bad", harmless: true }]
        if (!root.paysBack) // money that is given back is nobody's debt
            answers.splice(1, 0, { text: qsTrId("keep it for the client"), icon: "user" })
        Messages.choose({ text: Translator.filled(qsTrId("{amount} is too much"), { amount: amount }), icon: "coins", answers: answers }, answer => {
            if (answer < answers.length - 1)
                root.finish(answer === 0)
        })
    }

    title: qsTrId("Split Bill")
    iconName: "coins"
    acceptText: qsTrId("pay")
    width: Math.min(600, windowWidth - 32)
    onAccepted: {
        if (root.rest === 0)
            root.finish(false)
        else if (root.rest < 0)
            root.askAboutChange()
        else if (!root.paysBack && !Session.settings.debtAllowed)
            Messages.showErrorToast(qsTrId("no selling on credit"))
        else
            Messages.ask(qsTrId("Payments total isn't equal to bill's value, are you sure you want to continue?"), "warning", () => root.finish(false))
    }

    Repeater {
        model: root.offered
        delegate: Section {
            id: row

            required property int index
            required property var modelData
            readonly property var method: modelData.method

            wide: true

            Row {
                width: parent.width
                spacing: 8

                TextField {
                    width: (parent.width - 8) / 2
                    focus: row.index === 0
                    Keys.onUpPressed: if (row.index > 0) nextItemInFocusChain(false).nextItemInFocusChain(false).forceActiveFocus(Qt.TabFocusReason) // past the account
                    Keys.onDownPressed: if (row.index < root.offered.length - 1) nextItemInFocusChain().nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
                    label: qsTrId(row.method.title)
                    suffix: Theme.currencySign
                    content: TextField.Decimal
                    decimals: 3
                    onTextEdited: {
                        const value = text === "" ? 0 : Numbers.parseDecimal(text)
                        if (!isNaN(value))
                            root.edit(row.index, { value: Numbers.roundTo3Decimals(value) })
                    }
                }
                RecordPicker {
                    width: (parent.width - 8) / 2
                    label: qsTrId("FundAccount")
                    list: Session.lists.fundAccounts
                    clearable: false
                    addable: false
                    records: root.payments[row.index].fundAccount?.id ? [root.payments[row.index].fundAccount] : []
                    where: row.method.supportedFundAccounts.length > 0 ? { id: row.method.supportedFundAccounts.map(account => account.id) } : ({})
                    onPicked: records => root.edit(row.index, { fundAccount: records[0] })
                }
            }
        }
    }
    lastWord: Row {
        anchors { right: parent.right; rightMargin: 24 }
        height: Theme.rowHeight
        spacing: 16

        Label { height: parent.height; text: qsTrId("total") + ":"; color: Theme.soft }
        AmountView { anchors.verticalCenter: parent.verticalCenter; amount: root.total; decimals: 3; font.pixelSize: Theme.textSize }
        Label { height: parent.height; text: root.restName + ":"; font.pixelSize: Theme.textSize }
        AmountView { anchors.verticalCenter: parent.verticalCenter; amount: Math.abs(root.rest); decimals: 3; color: root.rest === 0 ? Theme.good : root.rest < 0 ? Theme.primary : Theme.ink; font { family: Theme.fontFamily; pixelSize: Theme.figureSize; weight: Font.Bold } }
    }
}
