import QtQuick
import Talvoro.Session
import Talvoro.Cash
import Talvoro.Catalogue
import Talvoro.Settings
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "MoneyPages"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: methods; PaymentMethodsPage { anchors.fill: parent; focus: true } }
    Component { id: accounts; FundAccountsPage { anchors.fill: parent; focus: true } }
    Component { id: prices; PricesPage { anchors.fill: parent; focus: true } }
    Component { id: picker; RecordPicker { list: Session.lists.paymentMethods; label: "method"; onPicked: records => this.records = records } }
    Component { id: countries; CountriesPage { anchors.fill: parent; focus: true } }

    function recordNamed(list: var, field: string, name: string): var { return list.ids().map(id => list.record(id)).find(record => record[field] === name) }
    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function save() {
        root.press("Save")
        tryVerify(() => !root.isShown("Save"))
    }

    function test_paymentMethod() {
        const list = Session.lists.paymentMethods
        createTemporaryObject(methods, place)
        root.press("Add")
        root.fill("Payment method title", "Voucher")
        root.fill("Order", "2.5")
        root.save()
        const stored = root.recordNamed(list, "title", "Voucher")
        compare([stored.position, stored.enabled, stored.openDrawer, stored.printReceipt, stored.clientRequired, stored.showInMainWindow, stored.supportedFundAccounts.length],
                [null, true, false, true, false, false, 0])

        // What is switched off stays in reach.
        for (const [enabled, order] of [[false, ""], [true, "3"]]) {
            root.doubleClick("Voucher")
            compare(root.named("Order").text, order)
            root.fill("Order", "3")
            root.named("Enable or disable the payment method").forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Space)
            root.save()
            compare(list.record(stored.id).enabled, enabled)
            compare(list.record(stored.id).position, 3)
        }

        root.press("Add")
        root.fill("Payment method title", "Voucher")
        root.press("Save")
        tryVerify(() => Messages.rowCount() === 1)
        verify(root.isShown("Save")) // with all that was typed
        Messages.close(Messages.data(Messages.index(0, 0), Qt.UserRole))
        root.press("Cancel")
        tryVerify(() => !root.isShown("Save"))
    }
    function test_historyBeginsWithTheLastPeriod() {
        const open = () => {
            tryVerify(() => root.named("History").enabled && !root.isShown("Edit filters"))
            root.press("History")
            return root.named("From")
        }
        createTemporaryObject(accounts, place)
        Session.lists.fundAccounts.selection.clearSelection()
        root.press("Bank account")
        open().forceActiveFocus(Qt.TabFocusReason)
        for (const key of [Qt.Key_Return, Qt.Key_Return, Qt.Key_Return]) { // today, from its beginning
            keyClick(key)
            wait(0)
        }
        const from = root.named("From").text
        verify(from !== "")
        root.press("Show results")
        root.press("Close")
        compare(open().text, from)
        root.press("Cancel")
    }
    function test_periodIsOnlyOfThePage() {
        const list = Session.lists.fundAccounts
        const isNarrowed = () => Object.keys(list.period).length > 0 // balances in pickers, too
        list.pagePeriod = { from: new Date(2026, 0, 1) }
        for (const leave of [page => page.visible = false, page => page.destroy()]) {
            const page = createTemporaryObject(accounts, place)
            verify(isNarrowed())
            leave(page)
            tryVerify(() => !isNarrowed())
        }
        list.pagePeriod = {}
    }
    function test_methodSwitchedOffIsNotPicked() {
        const list = Session.lists.paymentMethods
        list.load()
        tryVerify(() => list.loaded)
        Forms.open(list, root.recordNamed(list, "title", "Gift Card").id, null)
        root.named("Enable or disable the payment method").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Space)
        root.save()

        const field = createTemporaryObject(picker, place)
        for (const [name, text] of [["Gift card", ""], ["Debit card", "Debit card"]]) {
            field.clicked()
            root.press(name)
            compare(field.text, text)
            if (text === "")
                field.clicked()
            tryVerify(() => !root.isShown("Search"))
        }
    }
    function test_accountInUseStaysWithoutAQuestion() {
        createTemporaryObject(accounts, place)
        root.press("Bank account")
        root.press("Delete")
        tryVerify(() => Messages.rowCount() === 1)
        verify(Messages.data(Messages.index(0, 0), Qt.UserRole + 3).includes("Bank account"))
        verify(!root.isShown("Yes"))
        Messages.close(Messages.data(Messages.index(0, 0), Qt.UserRole))
    }
    function test_oneSelectedPriceList() {
        createTemporaryObject(prices, place)
        root.press("Add")
        root.fill("Name", "Wholesale")
        root.save()
        root.press("Sale price")
        root.press("Wholesale")
        compare(Session.lists.prices.selection.count, 1)
        root.press("Wholesale")
        compare(Session.lists.prices.selection.count, 0)
        verify(!root.isShown("Select all"))
    }
    function test_country() {
        createTemporaryObject(countries, place)
        root.press("Add")
        root.fill("Name", "تونس")
        verify(!root.named("Save").enabled) // without a language
        root.press("Country language")
        root.press("العربية")
        verify(root.named("Save").enabled)
        const flag = root.named("Country flag") as RecordPicker
        compare(flag.text, "Libya")
        flag.clicked()
        tryVerify(() => window.activeFocusItem.Accessible.name === "Search")
        root.write("tn")
        root.press("Tunisia")
        tryVerify(() => !root.isShown("Tunisia")) // the list that lies over the button
        root.save()
        compare(root.recordNamed(Session.lists.countries, "name", "تونس").flag, "TN")
    }
}
