import QtQuick
import Talvoro.Scales
import Talvoro.Ui

RecordForm {
    id: root

    readonly property string pattern: editor.ready ? LabelPatterns.patternOf(editor.values) : ""
    readonly property int digits: LabelPatterns.lengthOf(pattern)
    readonly property bool fits: digits === length.value

    function save() {
        const isTaken = Array.from(root.list.ids()).some(id => root.list.titleOf(root.list.record(id)) === name.value)
        if (root.recordId === "" && isTaken)
            Messages.ask(qsTrId("scale_exists_warning"), "warning", () => root.editor.save())
        else
            root.editor.save()
    }

    addTitle: qsTrId("add scale")
    editTitle: qsTrId("edit scale")
    acceptEnabled: editor.valid && editor.ready && fits
    buttons: Label {
        text: root.fits ? qsTrId("valid_pattern") : Translator.isolated((root.digits - 1) + " / " + ((length.value ?? 0) - 1))
        color: root.fits ? Theme.good : Theme.bad
        font { pixelSize: Theme.textSize; weight: Font.Bold }
    }

    FormText { id: name; key: "name"; title: qsTrId("name"); mandatory: true }
    FormText { key: "url"; title: qsTrId("URL") }
    FormTextArea { key: "description"; title: qsTrId("description"); wide: true; minimumLines: 2 }
    SectionFlow {
        id: halves

        width: parent.width
        layoutDirection: paired ? Qt.RightToLeft : Qt.LeftToRight // the numbers come first where both are in view

        SectionFlow {
            width: halves.sectionWidth(false)
            columns: 1

            Section {
                title: qsTrId("barcode_pattern_preview")

                Rectangle {
                    width: parent.width
                    height: 88
                    radius: Theme.cardRadius
                    color: Theme.sunk

                    Icon { anchors.centerIn: parent; name: "scales"; size: 72; color: Theme.soft; opacity: 0.15 }
                    Label {
                        id: sample

                        anchors { fill: parent; leftMargin: 12; rightMargin: 12 }
                        horizontalAlignment: Text.AlignHCenter
                        text: root.pattern.split("-").filter(part => part !== "").join(" - ")
                        font { pixelSize: 22; weight: Font.Bold }
                        fontSizeMode: Text.HorizontalFit
                        minimumPixelSize: Theme.hintSize
                        color: Theme.primary
                        onTextChanged: appearing.restart()

                        NumberAnimation { id: appearing; target: sample; property: "opacity"; from: 0.2; to: 1; duration: 300 }
                    }
                }
            }
            FormField {
                id: order

                key: "layout.order"
                title: qsTrId("order")
                footer: Label { width: parent.width; topPadding: 8; text: qsTrId("order of label parts hint"); wrapMode: Text.Wrap; color: Theme.soft }

                LabelPartsOrder { order: order.value ?? []; onEdited: parts => order.edit(parts) }
            }
        }
        SectionFlow {
            width: halves.sectionWidth(false)
            columns: 2

            FormNumber { id: length; key: "barcodeLength"; title: qsTrId("barcode_length"); wide: true; starred: true }
            FormText { key: "prefix"; title: qsTrId("prefix"); digits: true; starred: true }
            FormNumber { key: "layout.codeDigits"; title: qsTrId("item_code_digits"); starred: true }
            FormNumber { key: "layout.quantityDigits"; title: qsTrId("quantity_digits") }
            FormNumber { key: "layout.quantityDecimals"; title: qsTrId("quantity_decimals") }
            FormNumber { key: "layout.priceDigits"; title: qsTrId("price_digits") }
            FormNumber { key: "layout.priceDecimals"; title: qsTrId("price_decimals") }
        }
    }
    FormSwitch { key: "removeZerosFromCode"; title: qsTrId("Remove zeros from item code"); yesText: qsTrId("yes"); noText: qsTrId("no") }
    FormSwitch { key: "isActive"; title: qsTrId("status"); yesText: qsTrId("active"); noText: qsTrId("inactive"); noTone: Theme.bad }
}
