pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Catalogue
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// The item editor. In a new item Enter leads from the name over the codes to the price, and saves it there. Many items are added
/// in one go: each begins as the last one ended.
RecordForm {
    id: root

    readonly property bool adding: recordId === ""
    readonly property bool pricesShown: adding || Session.rights.canShowSalePrices === true ///< of an item that he adds, anybody types the price
    readonly property string openedName: editor.ready ? list.titleOf(list.record(recordId)) : ""
    property bool _another: false ///< to be added after the one that is being saved

    function save() {
        if (root.editor.valid) {
            root.editor.save()
            return
        }
        root._another = false
        root.currentTab = 0
        if (name.isEmpty) {
            name.touched = true
            name.focusEditor()
        } else {
            Messages.showErrorToast(codes.problem || prices.problem)
        }
    }
    function saveAndAddAnother() {
        another.forceActiveFocus(Qt.OtherFocusReason) // a field of tags takes what is typed when it is left
        root._another = true
        root.accept()
    }
    function finish(record: var) {
        if (!root._another) {
            root.answer(record)
            return
        }
        root.answered(record)
        root._another = false
        root.preset = { group: record.group }
        root.editor.start()
        root.currentTab = 0
        name.focusEditor()
    }
    function goToPrice() {
        if (prices.visible && prices.count > 0)
            prices.focusRow(0)
        else
            root.accept()
    }

    addTitle: qsTrId("add item")
    editTitle: qsTrId("edit item") + " - \u2068" + openedName + "\u2069"
    acceptEnabled: editor.ready // pressing it says what is missing
    buttons: Button {
        id: another

        visible: root.adding
        text: qsTrId("save and add another")
        icon.name: "plus"
        enabled: root.acceptEnabled && !root.busy
        implicitHeight: Theme.rowHeight
        onClicked: root.saveAndAddAnother()
    }

    Component.onCompleted: if (!Session.lists.prices.loaded) Session.lists.prices.load()

    Shortcut { sequences: ["Ctrl+Return", "Ctrl+Enter"]; enabled: another.visible && another.enabled; onActivated: root.saveAndAddAnother() }
    Connections { target: root.editor; function onFailed() { root._another = false } }

    FormTab {
        title: qsTrId("General Info")
        icon: "info"
        pairedFrom: 800

        FormText {
            id: name

            key: "name"
            title: qsTrId("name")
            mandatory: true
            Keys.onReturnPressed: root.adding && !isEmpty ? codes.focusEditor() : root.accept()
            Keys.onEnterPressed: root.adding && !isEmpty ? codes.focusEditor() : root.accept()
            footer: Label { // a new item begins with the settings of the last one
                readonly property var unusual: [service.value === true ? qsTrId("service") : "", active.value === false ? qsTrId("inactive") : "", salable.value === false ? qsTrId("not for sale") : ""]

                visible: root.adding && unusual.some(word => word)
                width: parent.width
                topPadding: 4
                text: qsTrId("Settings") + ": " + unusual.filter(word => word).join(" · ")
                color: Theme.soft
            }
        }
        FormPicker { key: "group"; title: qsTrId("group"); list: Session.lists.itemGroups }
        FormPicker { key: "unit"; title: qsTrId("unit"); list: Session.lists.units }
        FormTags {
            id: codes

            readonly property bool takesCodes: true ///< scanned ones

            function add(code: string) { codes.edit((codes.value ?? []).filter(other => other !== code).concat(code)) }

            key: "codes"
            title: qsTrId("code")
            problem: checker.problem
            buttons: IconButton { once: true; icon { name: "qr-code"; color: Theme.primary } text: qsTrId("make a code"); onClicked: checker.make() }
            onPassed: root.goToPrice()
        }
        ItemCodes {
            id: checker

            itemId: root.recordId
            wanted: codes.value ?? []
            onMade: code => {
                codes.add(code)
                codes.focusEditor()
            }
            onProblemChanged: if (problem !== "") Messages.showErrorToast(problem)
        }
        ScanTarget { // wherever the focus is
            view: root.contentItem
            onScanned: code => {
                root.currentTab = 0
                codes.add(code.trim())
            }
        }
        Section { visible: root.pricesShown || Session.rights.canShowCostPrices === true; wide: true; title: qsTrId("Pricing"); Rule { width: parent.width } }
        FormNumber {
            id: costPrice

            visible: Session.rights.canShowCostPrices === true
            enabled: root.adding || Session.rights.canEditItemCost === true
            key: "costPrice"
            title: qsTrId("cost price")
            decimals: 3
            suffix: Theme.currencySign
            Keys.onReturnPressed: root.adding ? root.goToPrice() : root.accept()
            Keys.onEnterPressed: root.adding ? root.goToPrice() : root.accept()
        }
        FormRows {
            id: prices

            readonly property RecordValue stored: RecordValue {
                editor: root.editor
                path: "salePriceList"
                problem: (value ?? []).some(price => !price.deletedAt) ? "" : qsTrId("Please add a sale price for this item")
            }
            readonly property string problem: stored.problem
            readonly property bool editable: root.adding || Session.rights.canEditSalePrices === true
            readonly property var used: (stored.value ?? []).filter(price => !price.deletedAt).map(price => price.price?.id)
            readonly property var unused: Session.lists.prices.loaded ? Session.lists.prices.ids().filter(id => !used.includes(id)) : []

            visible: root.pricesShown
            key: "salePriceList"
            title: qsTrId("sale prices")
            addText: Session.rights.canAddSalePrices === true ? qsTrId("add sale price") : ""
            addEnabled: unused.length > 0
            fresh: ({ value: 0, editable: false, price: Session.lists.prices.record(unused[0] ?? "") })
            onAdded: index => { if (editable) root.editor.set("defaultSalePrice", stored.value[index]) }
            delegate: SalePriceRow { cost: costPrice.value ?? 0; editable: prices.editable }
        }
    }
    FormTab {
        title: qsTrId("Details & Media")
        icon: "images"
        pairedFrom: 800

        Section { wide: true; title: qsTrId("Customize Appearance"); Rule { width: parent.width } }
        FormColour { key: "color"; title: qsTrId("color") }
        FormPictures { key: "media"; title: qsTrId("pictures") }
        FormTags { key: "itemNotes"; title: qsTrId("notes") }
        FormTags { key: "tags"; title: qsTrId("tags"); suggest: (typed, found) => knownTags.find(typed, found) }
        TagSuggestions { id: knownTags }
    }
    FormTab {
        title: qsTrId("Settings")
        icon: "gear-six"
        pairedFrom: 800

        FormPicker {
            visible: Session.settings.enableKitchenConfirm === true
            key: "supportedPrintStations"
            title: qsTrId("Print Station")
            list: Session.lists.printStations
            several: true
            where: ({ supportedTemplates: "kitchenTicket" })
        }
        FormNumber {
            visible: service.value !== true
            key: "minimumStock"
            title: qsTrId("minimum stock")
            decimals: 3
            footer: Label {
                visible: Session.lists.documents.canShow && Session.lists.documents.canAdd
                width: parent.width
                topPadding: 4
                text: qsTrId("current stock is entered by a count")
                wrapMode: Text.Wrap
                color: Theme.soft
            }
        }
        SectionFlow {
            width: parent.width
            columns: width >= 900 ? 3 : width >= 600 ? 2 : 1

            FormChoice { id: service; key: "isService"; title: qsTrId("product / service"); options: [{ text: qsTrId("product"), value: false }, { text: qsTrId("service"), value: true }] }
            FormSwitch { id: active; key: "isActive"; title: qsTrId("active / inactive"); yesText: qsTrId("active"); noText: qsTrId("inactive"); noTone: Theme.bad }
            FormChoice { key: "isPriceFixed"; title: qsTrId("fix sale price or markup"); options: [{ text: qsTrId("fix sale price"), value: true }, { text: qsTrId("fix markup"), value: false }] }
            FormSwitch { id: salable; key: "isSalable"; title: qsTrId("salable"); yesText: qsTrId("salable"); noText: qsTrId("not for sale") }
            FormSwitch { key: "editOnSelection"; title: qsTrId("editOnSelection"); yesText: qsTrId("activate"); noText: qsTrId("deactivate") }
            FormSwitch { key: "canChangeName"; title: qsTrId("can change name"); yesText: qsTrId("can"); noText: qsTrId("can't") }
            FormSwitch { key: "canChangeCost"; title: qsTrId("can change cost"); yesText: qsTrId("can"); noText: qsTrId("can't") }
            FormSwitch { key: "isPriceIncludeTaxes"; title: qsTrId("is tax included"); yesText: qsTrId("included"); noText: qsTrId("not included") }
            FormSwitch { key: "isQuantityDividable"; title: qsTrId("is quantity dividable"); yesText: qsTrId("dividable"); noText: qsTrId("not dividable") }
        }
    }
}
