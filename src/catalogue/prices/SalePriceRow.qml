import QtQuick
import QtQuick.Templates as T
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// One of an item's sale prices: its list, what is paid after the discount and what that earns. One of them is the default.
FormRow {
    id: root

    required property real cost
    property bool editable: true ///< else only what isn't stored yet
    readonly property bool readOnly: !editable && !!price.id

    readonly property RecordValue stored: RecordValue { editor: root.editor; path: root.path }
    readonly property var price: stored.value ?? ({})
    readonly property RecordValue chosen: RecordValue { editor: root.editor; path: "defaultSalePrice" }
    readonly property RecordValue all: RecordValue { editor: root.editor; path: root.rows?.path ?? "" }
    readonly property var taken: (all.value ?? []).filter((price, index) => index !== root.index && !price.deletedAt).map(price => price.price?.id) ///< price lists of the others
    readonly property bool isDefault: root.isSame(chosen.value, price)

    /// New prices have no ids yet; no two of them are in the same list.
    function isSame(one: var, other: var): bool {
        if (!one || !other)
            return false
        return one.id || other.id ? one.id === other.id : one.price?.id === other.price?.id
    }
    function change(price: var) {
        const wasDefault = root.isDefault
        root.editor.set(root.path, price)
        if (wasDefault)
            root.editor.set("defaultSalePrice", price)
    }
    function remove() {
        const prices = root.all.value
        const others = prices.filter((price, index) => index !== root.index && !price.deletedAt)
        if (others.length === 0) {
            Messages.showErrorToast(qsTrId("It is not possible to create item without price"))
            return
        }
        if (root.isDefault)
            root.editor.set("defaultSalePrice", prices.find((price, index) => index > root.index && !price.deletedAt) ?? others[others.length - 1])
        root.editor.removeRow(root.rows.path, root.index)
    }
    function focusFirst() { net.focusEditor() }

    visible: !price.deletedAt
    removable: !readOnly
    fieldWidth: 140

    lead: T.RadioButton {
        id: mark

        implicitWidth: Theme.controlHeight
        implicitHeight: Theme.rowHeight
        checked: root.isDefault
        autoExclusive: false // the item says which one holds
        enabled: root.editable
        hoverEnabled: true
        text: qsTrId("default")
        Accessible.name: text
        Keys.forwardTo: PressOnEnter { button: mark }
        onClicked: root.editor.set("defaultSalePrice", root.price)

        background: Item {
            HoverFace { control: mark; anchors.fill: parent; radius: Theme.controlRadius }
            FocusRing { control: mark; gap: -2 }
        }
        contentItem: Item {
            Rectangle {
                anchors.centerIn: parent
                width: 20
                height: 20
                radius: 10
                color: Theme.sheet
                border { width: root.isDefault ? 6 : 1; color: root.isDefault ? Theme.good : Theme.edge }
            }
        }
    }
    buttons: IconButton {
        visible: !root.readOnly
        icon.name: "pencil-simple"
        text: qsTrId("edit salePrice")
        onClicked: Forms.show("Catalogue/SalePriceDialog", { price: root.price, taken: root.taken }, price => root.change(price))
    }

    Section {
        title: qsTrId("price list")
        footer: Label { visible: root.isDefault && root.taken.length > 0; anchors.left: parent?.left; topPadding: 4; text: qsTrId("the till takes this price"); color: Theme.good }

        PriceListPicker {
            enabled: !root.readOnly
            priceList: root.price.price ?? null
            taken: root.taken
            onChosen: list => root.change(Object.assign({}, root.price, { price: list }))
        }
    }
    NetPrice { id: net; enabled: !root.readOnly }
    Markup { visible: Session.rights.canShowCostPrices === true; cost: root.cost; enabled: !root.readOnly }
}
