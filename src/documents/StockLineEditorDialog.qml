pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Edits a line without a price, beside what the program believes to be there. It answers as `LineEditorDialog` does.
DialogFrame {
    id: root

    required property var line
    required property string type
    property var date ///< of the stock; now, without one
    readonly property LineEditor edited: LineEditor { type: root.type; line: root.line }

    function readStock() { root.edited.readStock(root.date ?? new Date()) }

    title: edited.name
    first: quantity
    onAccepted: root.answer(root.edited.line)
    buttons: Button { text: qsTrId("delete"); icon { name: "trash"; color: Theme.bad } textColor: Theme.bad; implicitHeight: Theme.rowHeight; onClicked: root.answer(root.edited.removed()) }
    Component.onCompleted: root.readStock()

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

        Label {
            readonly property var stock: root.edited.stock

            anchors.left: parent.left
            text: stock === undefined ? "…" : Numbers.formatNumberTrimmed(stock, 6)
            font { pixelSize: Theme.figureSize; weight: Font.Bold }
            color: stock > 0 ? Theme.good : stock < 0 ? Theme.bad : Theme.ink
        }
    }
    Section {
        wide: true
        title: qsTrId("Quantity in the selected inventory (According Quantity in reality)")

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
}
