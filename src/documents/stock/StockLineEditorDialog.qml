import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Edits a line without a price, beside what the program believes to be there. It answers as `LineEditorDialog` does.
/// In a count the quantity is what is there; in other documents it leaves.
DialogFrame {
    id: root

    required property var line
    required property string type
    property var date ///< of the stock; now, without one
    property var others: ({}) ///< quantities of the item in other lines, by inventory
    readonly property LineEditor edited: LineEditor { type: root.type; line: root.line }

    readonly property var stock: edited.stock ///< nothing until it is known
    readonly property var place: edited.inventory
    readonly property real other: others[place.id] ?? 0

    function readStock() { root.edited.readStock(root.date ?? new Date(NaN)) } // not before now: the clock may have been put back

    component Stock: Label {
        property var value

        anchors.left: parent?.left
        text: value === undefined ? "…" : Numbers.formatNumberTrimmed(value, 6)
        font { pixelSize: Theme.figureSize; weight: Font.Bold }
        color: value > 0 ? Theme.good : value < 0 ? Theme.bad : Theme.ink
    }

    title: edited.name
    first: quantity
    onAccepted: root.answer(root.edited.line)
    buttons: Button { text: qsTrId("delete"); icon { name: "trash"; color: Theme.bad } textColor: Theme.bad; implicitHeight: Theme.rowHeight; onClicked: root.answer(root.edited.removal()) }
    Component.onCompleted: root.readStock()

    ScanTarget { view: root.contentItem; isEnter: true; onScanned: if (!quantity.refused) root.accept(); onTyped: quantity.forceActiveFocus(Qt.TabFocusReason) }
    Section {
        wide: true
        title: qsTrId("inventory")

        RecordPicker {
            list: Session.lists.inventories
            clearable: false
            records: [root.edited.inventory]
            onPicked: records => {
                root.edited.inventory = records[0]
                root.readStock()
            }
        }
    }
    Section {
        visible: Session.rights.canShowQuantities
        wide: true
        title: qsTrId("Current quantity (Depend on POS data):")

        Stock { value: root.stock }
    }
    Section {
        visible: root.edited.isCount && root.other !== 0
        wide: true
        title: qsTrId("counted so far")

        Stock { value: root.other }
    }
    Section {
        wide: true
        title: root.edited.isCount ? qsTrId("Quantity in the selected inventory (According Quantity in reality)")
            : root.type === "Loss" ? qsTrId("lost quantity") : qsTrId("quantity")

        LineNumberField {
            id: quantity

            label: qsTrId("quantity")
            suffix: qsTrId(root.edited.unit)
            negative: true
            content: root.edited.dividable ? TextField.Decimal : TextField.Integer
            line: root.edited
            value: root.edited.quantity
            onEntered: number => root.edited.quantity = number
        }
    }
    Section {
        visible: Session.rights.canShowQuantities && !root.edited.isCount
        wide: true
        title: qsTrId("what will be left")

        Stock { value: root.stock === undefined ? undefined : root.stock - root.other - (root.edited.quantity || 0) }
    }
}
