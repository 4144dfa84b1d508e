import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What the shop is called, what it counts in, and how the program looks there.
FormTab {
    id: root

    readonly property var mainPages: [
        { text: qsTrId("POS"), value: "posPage" },
        { text: qsTrId("Dashboard"), value: "dashboard" },
        { text: qsTrId("documents"), value: "documents" },
        { text: qsTrId("clients"), value: "clients" }
    ]

    title: qsTrId("General")
    icon: "sliders-horizontal"
    Component.onCompleted: Fonts.findFiles()

    FormText { key: "posName"; title: qsTrId("POS Name") }
    FormCombo {
        key: "defaultFont"
        title: qsTrId("POS default font")
        options: Array.from(Fonts.files, file => ({ text: Fonts.nameOf(file), value: file }))
        otherText: Fonts.nameOf(value ?? "")
        font.family: Fonts.ownFamily // so that there is a way back from one that nobody can read
    }
    FormPicker { key: "defaultLanguageId"; title: qsTrId("POS Language"); list: Session.lists.languages; byId: true; clearable: false }
    FormField {
        id: currency

        readonly property var values: root.editor.values
        readonly property real room: width - 24
        readonly property bool inOneRow: room > 600

        key: "currencyName"
        title: qsTrId("Default Currency")
        wide: true

        Flow {
            width: currency.room
            spacing: 8

            TextField {
                width: currency.inOneRow ? (currency.room - 16) / 2 : currency.room
                label: qsTrId("Currency Name")
                text: currency.touched ? currency.value : qsTrId(currency.value ?? "")
                onTextEdited: currency.edit(text)
            }
            TextField {
                width: currency.inOneRow ? (currency.room - 16) / 4 : (currency.room - 8) / 2
                label: qsTrId("Currency Symbol")
                text: currency.values.currencySymbol ?? ""
                onTextEdited: root.editor.set("currencySymbol", text)
            }
            TextField {
                width: currency.inOneRow ? (currency.room - 16) / 4 : (currency.room - 8) / 2
                label: qsTrId("Currency Code")
                text: currency.values.currencyCode ?? ""
                onTextEdited: root.editor.set("currencyCode", text)
            }
        }
    }
    FormCombo {
        key: "mainPage"
        title: qsTrId("Main Page")
        visible: options.length > 1
        options: root.mainPages.filter(page => Navigation.sections.includes(page.value))
    }
    FormField {
        id: scale

        key: "appScale"
        title: qsTrId("UI Scale")

        Slider {
            from: 0.5
            to: 1.5
            stepSize: 0.02
            snapMode: Slider.SnapAlways
            value: scale.value ?? 1
            valueText: Math.round(100 * value) + "%"
            onMoved: scale.edit(Math.round(100 * value) / 100)
        }
    }
}
