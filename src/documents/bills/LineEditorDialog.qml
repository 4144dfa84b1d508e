pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Scales
import Talvoro.Session
import Talvoro.Ui

/// Edits a priced line. It answers the line, or that it is to be deleted.
DialogFrame {
    id: root

    required property var line
    required property string type
    property bool adding: false ///< the item was picked just now
    readonly property LineEditor edited: LineEditor { type: root.type; line: root.line }
    readonly property bool weighs: !!Session.settings.defaultSmartScale
    readonly property bool hasNotes: !edited.isPurchase && Session.settings.enableKitchenConfirm

    function save() {
        const panel = notes.itemAt(0) as KitchenNotesPanel
        sum.finish()
        panel?.add()
        if (!root.edited.asking && root.edited.isSound())
            root.answer(root.edited.line)
    }

    component Lock: IconButton {
        property bool closed

        icon { name: closed ? "lock" : "lock-open"; color: closed ? Theme.primary : Theme.soft }
        height: Theme.rowHeight
        focusPolicy: Qt.NoFocus
        Accessible.checked: closed
    }
    /// What something comes to, under the fields that say so.
    component Outcome: Row {
        id: outcome

        property string name
        property real full
        property real net

        spacing: 8

        Label { text: outcome.name; color: Theme.soft; font.pixelSize: Theme.textSize }
        Label { visible: outcome.full > outcome.net; text: Numbers.formatTrimmedDecimal(outcome.full); anchors.verticalCenter: parent.verticalCenter; color: Theme.bad; font { pixelSize: Theme.hintSize; strikeout: true } }
        Label { text: isNaN(outcome.net) ? "…" : Numbers.formatTrimmedDecimal(outcome.net); font { pixelSize: Theme.textSize; weight: Font.Bold } }
    }

    width: 2 * Math.round(Math.min(windowWidth - 32, 1000) / 2)
    title: edited.name
    first: quantity
    acceptEnabled: !edited.asking
    onAccepted: root.save()
    buttons: Button { text: qsTrId("delete"); icon { name: "trash"; color: Theme.bad } textColor: Theme.bad; implicitHeight: Theme.rowHeight; onClicked: root.answer(root.edited.removal()) }

    // What somebody has opened on a customer's bill keeps codes waiting: he may only want to know what three would cost.
    ScanTarget { view: root.adding || root.edited.isPurchase ? root.contentItem : null; isEnter: true; onScanned: root.accept(); onTyped: quantity.forceActiveFocus(Qt.TabFocusReason) }
    Section {
        Column {
            width: parent.width
            spacing: 20

            Label { visible: root.weighs && TillScale.missing; text: qsTrId("Can't find smart scale"); color: Theme.bad; font.pixelSize: Theme.textSize }
            Repeater {
                model: root.weighs && !TillScale.missing ? 1 : 0

                ScaleView { width: parent?.width ?? 0; scale: TillScale.scale; action: qsTrId("Click to set weight from scale"); onClicked: root.edited.weigh(TillScale.weight) }
            }
            LineNumberField {
                id: quantity

                width: parent.width
                label: qsTrId("quantity")
                suffix: qsTrId(root.edited.unit)
                line: root.edited
                value: root.edited.quantity
                KeyNavigation.tab: root.edited.isPurchase ? price : null // of a delivery note
                onEntered: number => root.edited.quantity = number
                tail: Lock { visible: root.edited.canEditPrice; closed: root.edited.keepsQuantity; text: qsTrId("Fix quantity and calculate from total"); onClicked: root.edited.keepsQuantity = true }
            }
            LineNumberField {
                id: sum

                visible: root.edited.canShowPrice
                width: parent.width
                label: qsTrId("sum")
                line: root.edited
                value: root.edited.sum
                late: root.edited.keepsQuantity || !root.edited.dividable // else the quantity follows while its user looks
                KeyNavigation.backtab: root.edited.isPurchase ? price : null
                onEntered: number => root.edited.sum = number
            }
            DiscountField {
                visible: root.edited.canEditPrice
                width: parent.width
                label: qsTrId("discount on total")
                discount: root.edited.discount
                error: root.edited.discountError
                onEdited: discount => root.edited.discount = discount
            }
            Outcome { visible: root.edited.canShowPrice; anchors.left: parent.left; name: qsTrId("total"); full: root.edited.sum; net: root.edited.total }
            Button {
                id: expiration

                visible: root.edited.isPurchase
                anchors.left: parent.left
                implicitHeight: Theme.rowHeight
                icon.name: "bell"
                text: qsTrId("Set Expiration Alert")
                KeyNavigation.tab: priceDiscount
                onClicked: expirationPicker.createObject(expiration)
            }
        }
    }
    Section {
        Column {
            width: parent.width
            spacing: 20

            TextField { visible: root.edited.canEditName; width: parent.width; label: qsTrId("name"); text: root.edited.name; onTextEdited: root.edited.name = text }
            ComboField {
                visible: !root.edited.isPurchase
                width: parent.width
                label: qsTrId("price list")
                enabled: root.edited.canEditPrice
                model: root.edited.priceLists
                currentIndex: root.edited.priceList
                onActivated: index => root.edited.priceList = index
            }
            LineNumberField {
                visible: root.edited.canEditCost
                width: parent.width
                label: qsTrId("cost price")
                line: root.edited
                value: root.edited.costPrice
                onEntered: number => root.edited.costPrice = number
            }
            LineNumberField {
                id: price

                visible: root.edited.canEditPrice
                width: parent.width
                label: root.edited.isPurchase ? qsTrId("purchase price") : root.edited.priceLists[root.edited.priceList] ?? qsTrId("price")
                line: root.edited
                value: root.edited.price
                places: 3
                KeyNavigation.tab: root.edited.isPurchase ? sum : null
                KeyNavigation.backtab: root.edited.isPurchase ? quantity : null
                onEntered: number => root.edited.price = number
                tail: Lock { closed: !root.edited.keepsQuantity; text: qsTrId("Fix price and calculate from total"); onClicked: root.edited.keepsQuantity = false }
            }
            DiscountField {
                id: priceDiscount

                visible: root.edited.canEditPrice
                width: parent.width
                label: qsTrId("discount")
                KeyNavigation.backtab: root.edited.isPurchase ? expiration : null
                discount: root.edited.priceDiscount
                error: root.edited.priceDiscountError
                onEdited: discount => root.edited.priceDiscount = discount
            }
            Outcome { visible: root.edited.canShowPrice; anchors.left: parent.left; name: qsTrId("price"); full: root.edited.price; net: root.edited.netPrice }
        }
    }
    lastWord: Label {
        visible: root.edited.isBelowMinimum
        width: parent?.width ?? 0
        leftPadding: 24
        rightPadding: 24
        bottomPadding: 12
        text: qsTrId("The price value is less than the minimum price of the item")
        wrapMode: Text.Wrap
        font { pixelSize: Theme.textSize; weight: Font.Bold }
        color: Theme.warn
        Accessible.role: Accessible.AlertMessage
    }
    Section {
        visible: root.hasNotes
        wide: true
        title: qsTrId("Kitchen Tickets Notes")

        Repeater { id: notes; model: root.hasNotes ? 1 : 0; KitchenNotesPanel { line: root.edited } }
    }
    Component {
        id: expirationPicker

        DateTimePicker {
            firstDate: new Date(2020, 0, 1)
            lastDate: new Date(3650, 0, 1, 23, 59)
            onPicked: time => root.edited.setExpiration(time)
            onClosed: destroy()
            Component.onCompleted: open()
        }
    }
}
