import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Rights"

    property var saved: null

    RecordEditor { id: role; list: Session.lists.roles; recordId: Session.user.role.id }
    RecordEditor { id: editor; onSaved: record => root.saved = record; onFailed: message => console.warn(message) }

    /// Lets the user do all but this.
    function withhold(withheld: var) {
        tryVerify(() => role.ready)
        role.set("permissions", PermissionGroups.rights.filter(right => !withheld.includes(right)))
        role.save()
        tryVerify(() => !role.saving && PermissionGroups.rights.every(right => Session.rights[right] !== withheld.includes(right)))
    }
    function add(list: var, values: var): var {
        editor.list = list
        tryVerify(() => editor.ready)
        editor.start()
        for (const key in values)
            editor.set(key, values[key])
        root.saved = null
        editor.save()
        tryVerify(() => root.saved !== null)
        return root.saved
    }
    function pressByKey(name: string) { // also what must be scrolled to
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Space)
    }
    function leave(button: string) {
        root.press(button)
        tryVerify(() => !root.isShown(button))
    }
    function cleanup() {
        root.withhold([])
        root.closeMessages()
    }

    function test_clientsAreOnlyOfferedWhereSomebodySellsToThem() {
        root.add(Session.lists.clients, { name: "Mona" })
        for (const isAllowed of [true, false]) {
            root.withhold(isAllowed ? [] : ["canShowClients"])
            Forms.openFilters(Session.lists.documents, {}, null)
            compare(root.named("Clients").enabled, isAllowed)
            root.leave("Cancel")
            Forms.show("Reports/ReportForm", { kind: "documentsReport" })
            compare(root.named("Clients").enabled, isAllowed)
            root.leave("Cancel")
            Forms.open(Session.lists.alerts, "")
            root.named("Bill")
            compare(root.isShown("Client"), isAllowed)
            root.leave("Cancel")
        }
        Forms.show("Documents/BillClientDialog", { document: Session.lists.documents.till.current })
        root.press("Customer")
        const mona = root.settled(root.named("Mona"))
        mouseClick(mona, mona.width / 2, mona.height / 2, Qt.RightButton)
        wait(200)
        verify(!root.isShown("Edit client"))
        root.press("Mona")
        tryVerify(() => !root.isShown("Search"))
        compare(root.named("Customer").text, "Mona")
        root.leave("Cancel")
    }
    function test_whoCantEnterAnExpenseLearnsWhy() {
        const reason = "To enter an amount you need the permission “\u2068Add documents\u2069”"
        for (const isAllowed of [true, false]) {
            root.withhold(isAllowed ? [] : ["canAddDocuments"])
            Forms.open(Session.lists.expenses, "")
            root.named("Amount (payment out)")
            compare(root.isShown("Enter the amount"), isAllowed)
            compare(root.isShown(reason), !isAllowed)
            root.leave("Cancel")
        }
    }
    function test_aPriceIsWhoseAddsIt() {
        const lists = Session.lists.prices
        lists.load()
        tryVerify(() => lists.loaded)
        root.add(lists, { name: "Wholesale" })
        const price = { value: 3, price: lists.record(lists.ids()[0]) }
        const tea = root.add(Session.lists.items, { name: "Tea", codes: ["4711"], salePriceList: [price], defaultSalePrice: price })
        root.withhold(["canEditSalePrices"])
        Forms.open(Session.lists.items, tea.id, item => root.saved = item)
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Name")
        root.pressByKey("Add sale price")
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Price")
        root.pressByKey("Delete") // of the new one alone
        root.pressByKey("Add sale price")
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Price")
        root.write("2.5")
        root.saved = null
        root.leave("Save")
        compare(root.saved.salePriceList.map(price => price.value), [3, 2.5])
        compare(root.saved.defaultSalePrice.value, 3)

        root.withhold(["canShowSalePrices"])
        Forms.show("Printing/ItemLabelDialog", { item: root.saved })
        root.named("Item code")
        verify(!root.isShown("Item price") && !root.isShown("With price"))
        root.leave("Close")
        Forms.open(Session.lists.items, tea.id)
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Name")
        verify(!root.isShown("Price"))
        root.leave("Cancel")
        Forms.open(Session.lists.items, "", item => root.saved = item, { name: "Salt" }) // else the till would give it away
        root.named("Price").forceActiveFocus(Qt.TabFocusReason)
        root.write("4")
        root.leave("Save")
        compare(root.saved.defaultSalePrice.value, 4)
    }
}
