import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Notes, discount and total of a bill. The total is the largest thing, to be read from two metres away.
Item {
    id: root

    required property OpenDocument document
    property bool roomy: true
    readonly property bool inNotes: notes.focus
    readonly property int inset: roomy && width >= 760 ? 20 : 12
    readonly property bool paysBack: document.type === "SaleReturn"
    readonly property bool lowered: document.total < document.subtotal
    readonly property real fieldsHeight: Math.max(notes.height, discount.visible ? discount.height : 0) ///< which may have an error below

    implicitHeight: fieldsHeight + total.height + 2 * inset + 8

    Rule { anchors { left: parent.left; right: parent.right; leftMargin: root.inset; rightMargin: root.inset } }
    TextField {
        id: notes

        anchors { left: parent.left; leftMargin: root.inset; top: parent.top; topMargin: root.inset }
        width: (parent.width - 2 * root.inset - 12) / 2
        label: qsTrId("notes")
        text: root.document.notes
        enabled: root.document.editable
        onTextEdited: root.document.notes = text
    }
    DiscountField {
        id: discount

        anchors { right: parent.right; rightMargin: root.inset; top: notes.top }
        width: notes.width
        visible: total.visible
        label: qsTrId("discount")
        discount: root.document.discount
        error: root.document.total < 0 ? qsTrId("The discount is more than the bill") : ""
        enabled: root.document.editable && (root.document.isPurchase || Session.rights.canEditSalePrices)
        onEdited: discount => root.document.discount = discount
    }
    Item {
        id: total

        visible: !root.document.isPurchase || Session.rights.canShowCostPrices
        anchors { left: notes.left; right: parent.right; rightMargin: root.inset; top: parent.top; topMargin: root.inset + root.fieldsHeight }
        height: root.roomy ? 104 : 68
        Accessible.role: Accessible.StaticText
        Accessible.name: caption.text + " " + net.text

        Label { id: caption; anchors { left: parent.left; baseline: net.baseline } text: root.paysBack ? qsTrId("to give back") : qsTrId("total"); color: root.paysBack ? Theme.warn : Theme.ink; font { pixelSize: root.roomy ? Theme.titleSize : Theme.textSize; weight: Font.Bold } Accessible.ignored: true }
        Label { id: before; visible: root.lowered; anchors { left: caption.right; leftMargin: 16; baseline: net.baseline } text: Numbers.formatNumberTrimmed(root.document.subtotal, 3); font { pixelSize: root.roomy ? Theme.titleSize : Theme.textSize; strikeout: true } color: Theme.bad }
        Label {
            id: net

            /// What the other texts leave. A digit is half as wide as it is high.
            readonly property real room: total.width - caption.implicitWidth - sign.implicitWidth - (root.lowered ? before.implicitWidth + 16 : 0) - 24

            anchors { right: sign.left; rightMargin: 8; bottom: line.top; bottomMargin: root.roomy ? -4 : 0 }
            text: Numbers.formatNumberTrimmed(root.document.total, 3)
            font { pixelSize: Math.max(Theme.titleSize, Math.min(root.roomy ? Theme.totalSize : 52, net.room / text.length / 0.56)); weight: Font.Bold }
            color: root.document.total < 0 ? Theme.bad : root.paysBack ? Theme.warn : Theme.ink
            Accessible.ignored: true
        }
        Label { id: sign; anchors { right: parent.right; baseline: net.baseline } text: Theme.currencySign; font { pixelSize: root.roomy ? Theme.figureSize : Theme.titleSize; weight: Font.Bold } color: Theme.soft; Accessible.ignored: true }
        DoubleRule { id: line; anchors { left: parent.left; right: parent.right; bottom: parent.bottom } }
    }
}
