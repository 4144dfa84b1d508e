pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Printing
import Talvoro.Ui

/// Prints labels of an item, which it shows as they will be: `Forms.show("Printing/ItemLabelDialog", { item: record })`.
Dialog {
    id: root

    required property var item ///< a record of the items
    readonly property bool hasCodes: holder.codes.length > 0
    readonly property bool priced: holder.prices.length > 0
    readonly property var settings: holder.settings

    component Measure: TextField {
        required property string key

        content: TextField.Decimal
        Component.onCompleted: text = Numbers.formatNumberTrimmed(root.settings[key], 2)
        onTextEdited: holder.set(key, Numbers.parseDecimal(text) || 0)
    }
    component Side: Measure { // stands where it is on the paper
        required property bool isLeft

        key: isLeft ? "padLeft" : "padRight"
        label: isLeft ? qsTrId("left") : qsTrId("right")
        width: (column.width - 8) / 2
    }
    component Switch: TwoWaySwitch {
        required property string key

        width: parent?.width ?? 0
        checked: root.settings[key]
        onToggled: holder.set(key, checked)
    }
    component Caption: Label { anchors { left: parent?.left; right: parent?.right } wrapMode: Text.Wrap; font.weight: Font.Bold }

    width: Math.min(1024, windowWidth - 32)
    height: Math.min(750, windowHeight - 32)
    first: copies

    ItemLabelHolder { id: holder; item: root.item }

    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: heading.text
        Keys.onReturnPressed: if (printButton.enabled) printButton.clicked()
        Keys.onEnterPressed: if (printButton.enabled) printButton.clicked()

        Heading {
            id: heading

            anchors { left: parent.left; right: parent.right; top: parent.top; leftMargin: 24; rightMargin: 24 }
            height: 64
            text: qsTrId("Item Label") + " (" + Translator.isolated(root.item.name) + ")"
        }
        Rule { id: upperRule; anchors { top: heading.bottom; left: parent.left; right: parent.right } }
        Label { visible: !root.hasCodes; anchors.centerIn: parent; text: qsTrId("No codes available for this item"); color: Theme.soft; font.pixelSize: Theme.textSize }
        ScrollArea {
            id: panel

            visible: root.hasCodes
            anchors { left: parent.left; top: upperRule.bottom; bottom: lowerRule.top }
            width: 340
            contentHeight: column.height + 32

            Column {
                id: column

                x: 16
                y: 16
                width: panel.width - 32
                spacing: 16

                TextField {
                    id: copies

                    width: parent.width
                    content: TextField.Integer
                    label: qsTrId("copies")
                    Component.onCompleted: text = root.settings.copies
                    onTextEdited: holder.set("copies", Numbers.parseDecimal(text) || 0)
                }
                Caption { text: qsTrId("Paper size") + " (" + qsTrId("mm") + ")" }
                Row {
                    spacing: 8

                    Measure { key: "paperWidth"; label: qsTrId("width"); width: (column.width - 8) / 2 }
                    Measure { key: "paperHeight"; label: qsTrId("height"); width: (column.width - 8) / 2 }
                }
                Caption { text: qsTrId("Label padding") + " (" + qsTrId("mm") + ")" }
                Grid {
                    columns: 2
                    columnSpacing: 8
                    rowSpacing: 12 // for the labels in the outlines

                    Measure { key: "padTop"; label: qsTrId("top"); width: (column.width - 8) / 2 }
                    Measure { key: "padBottom"; label: qsTrId("bottom"); width: (column.width - 8) / 2 }
                    Side { isLeft: !root.mirrored }
                    Side { isLeft: root.mirrored }
                }
                ComboField { width: parent.width; label: qsTrId("item code"); model: holder.codes; currentIndex: holder.code; onActivated: index => holder.code = index }
                ComboField { width: parent.width; label: qsTrId("Barcode Type"); model: holder.barcodeKinds; currentIndex: root.settings.barcodeTypeIndex; onActivated: index => holder.set("barcodeTypeIndex", index) }
                ComboField { visible: root.priced; width: parent.width; label: qsTrId("item price"); model: holder.prices; currentIndex: holder.price; onActivated: index => holder.price = index }
                Switch { key: "withCompany"; yesText: qsTrId("With Company"); noText: qsTrId("Without Company") }
                Switch { key: "withName"; yesText: qsTrId("With Name"); noText: qsTrId("Without Name") }
                Switch { visible: root.priced; key: "withPrice"; yesText: qsTrId("With Price"); noText: qsTrId("Without Price") }
                Switch { key: "withBarcode"; yesText: qsTrId("With Barcode"); noText: qsTrId("Without Barcode") }
            }
        }
        PaperView {
            visible: root.hasCodes
            anchors { left: panel.right; right: parent.right; top: upperRule.bottom; bottom: lowerRule.top }
            preview: holder.preview
            whole: true
            largest: 4
        }
        Rule { id: lowerRule; anchors { bottom: foot.top; left: parent.left; right: parent.right } }
        Item {
            id: foot

            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: 72

            Row {
                anchors { right: parent.right; rightMargin: 24; verticalCenter: parent.verticalCenter }
                spacing: 12

                Button { text: qsTrId("close"); implicitHeight: Theme.rowHeight; onClicked: root.close() }
                Button { visible: root.hasCodes; text: qsTrId("Save Settings"); implicitHeight: Theme.rowHeight; onClicked: holder.save() }
                Button { id: printButton; visible: root.hasCodes; kind: Button.Main; text: qsTrId("print"); icon.name: "printer"; enabled: root.hasCodes && root.settings.copies > 0; implicitHeight: Theme.rowHeight; onClicked: holder.startPrinting() }
            }
        }
    }
}
