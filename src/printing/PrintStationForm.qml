pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui

RecordForm {
    id: root

    addTitle: qsTrId("add print station")
    editTitle: qsTrId("edit print station")
    Component.onCompleted: Fonts.findFiles()
    buttons: Button {
        text: qsTrId("Test")
        icon.name: "printer"
        enabled: root.acceptEnabled
        implicitHeight: Theme.rowHeight
        onClicked: Printing.printTestPage(root.editor.values)
    }

    FormText { key: "name"; title: qsTrId("printer name"); mandatory: true }
    FormNumber { key: "copies"; title: qsTrId("copies"); mandatory: true }
    FormPicker { key: "printer"; title: qsTrId("printer"); list: Session.lists.printers; mandatory: true }
    FormField {
        id: templates

        key: "supportedTemplates"
        title: qsTrId("document type")
        footer: Paragraph {
            visible: templates.isEmpty
            topPadding: 6
            anchors { left: parent.left; right: parent.right }
            text: qsTrId("nothing is printed without a document type")
            color: Theme.soft
            font.pixelSize: Theme.controlSize
        }

        RecordPicker {
            list: Session.lists.printTemplates
            several: true
            records: (templates.value ?? []).map(name => list.record(name))
            onPicked: records => templates.edit(records.map(record => record.id))
        }
    }
    FormField {
        id: fontFactor

        key: "fontFactor"
        title: qsTrId("Font Size")

        Slider {
            from: 0.5
            to: 1.5
            stepSize: 0.01
            snapMode: Slider.SnapAlways
            value: fontFactor.value ?? 1
            valueText: Math.round(100 * value) + "%"
            onMoved: fontFactor.edit(Math.round(100 * value) / 100)
        }
    }
    FormCombo {
        key: "fontFamily"
        title: qsTrId("Font Type")
        options: Array.from(Fonts.files, file => ({ text: Fonts.nameOf(file), value: file }))
        otherText: Fonts.nameOf(value ?? "")
    }
    FormChoice {
        key: "pageSize"
        title: qsTrId("Page Size")
        options: [{ text: qsTrId("a4Portrait"), value: "a4Portrait" }, { text: qsTrId("roll80"), value: "roll80" }]
    }
    FormField {
        id: margins

        key: "left"
        title: qsTrId("Footnotes")

        Grid {
            id: sides

            width: margins.width - 24
            columns: 2
            columnSpacing: 8
            rowSpacing: 12 // for the labels in the outlines

            Repeater {
                model: root.mirrored ? ["top", "bottom", "right", "left"] : ["top", "bottom", "left", "right"] // the sides stand where they are
                delegate: TextField {
                    required property string modelData

                    width: (sides.width - sides.columnSpacing) / 2
                    label: qsTrId(modelData)
                    content: TextField.Decimal
                    Component.onCompleted: text = Numbers.formatNumberTrimmed(root.editor.values[modelData] ?? 0, 4)
                    onTextEdited: root.editor.set(modelData, Numbers.parseDecimal(text) || 0)
                }
            }
        }
    }
    FormTextArea { key: "header"; title: qsTrId("header") }
    FormTextArea { key: "footer"; title: qsTrId("footer") }
}
