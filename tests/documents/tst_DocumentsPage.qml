import QtQuick
import Talvoro.Documents
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "DocumentsPage"

    DocumentsPage { id: page; anchors.fill: parent; focus: true }

    function cleanup() { root.closeMessages() }
    function start(type: string) {
        const before = page.opened.count
        root.press("Add")
        root.press(type)
        tryVerify(() => page.opened.count === before + 1 && !root.isShown("Document type")) // which takes the clicks while it leaves
    }
    function writeInto(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function confirm() {
        root.press("Confirm")
        root.named("Do you want to confirm it permanently?")
        root.press("Confirm")
    }

    /// One of up to 90 sorts, whose quantity its user has to say unless it is given.
    function pickTea(sort: int, quantity: var) {
        const value = { value: 5, price: { id: "aaaaaaaaaaaaaaaaaaaaaaaa", name: "Retail" }, id: "bbbbbbbbbbbbbbbbbbbbbbbb" }
        page.opened.addItem({ id: "cccccccccccccccccccccc" + sort, name: "Tea " + sort, costPrice: 1, isService: true, isActive: true, isSalable: true, isQuantityDividable: true,
                              editOnSelection: !quantity, quantity: quantity,
                              salePriceList: [value], defaultSalePrice: value, codes: [], tags: [], itemNotes: [], taxes: [], media: [], supportedPrintStations: [] })
    }
    function addTea(sort: int) {
        const before = page.opened.current.lineCount
        root.pickTea(sort, 1)
        tryVerify(() => page.opened.current.lineCount === before + 1)
    }

    function test_othersHaveTheirOwnFilters() {
        root.start("Loss")
        root.writeInto("Title", "broken glass")
        root.press("Temporary save")
        tryVerify(() => Messages.rowCount() === 1)
        root.closeMessages()
        const row = "broken glass (" + DocumentActions.recordOf(page.opened.current).number + ")"
        page.opened.close(page.opened.current.key)
        root.named(row)
        root.press("Search filters")
        root.press("Deleted")
        root.press("Show results")
        tryVerify(() => !root.isShown(row))
        Forms.show("Documents/DocumentsDialog", { title: "losses", where: ({ types: ["Loss"] }) })
        root.named(row)
        root.press("Close")
        tryVerify(() => !root.isShown("losses"))
        verify(!root.isShown(row))
        root.press("Search filters")
        root.press("Reset")
        root.named(row)
    }
    function test_beginsWhereTheKeysDoSomething(data) {
        const width = window.width
        window.width = data.width
        root.start(data.type)
        tryVerify(() => window.activeFocusItem?.Accessible.name === data.first)
        page.opened.close(page.opened.current.key)
        window.width = width
    }
    function test_beginsWhereTheKeysDoSomething_data() {
        return [
            { tag: "bill beside the items", type: "Purchase bill", width: 1200, first: "Search" },
            { tag: "bill alone", type: "Purchase bill", width: 800, first: "Title" },
            { tag: "voucher alone", type: "Payment in", width: 800, first: "Title" }
        ]
    }
    function test_dialogBeginsAtWhatIsMissing() {
        Forms.show("Documents/VoucherDialog", { type: "PaymentIn" }, () => {})
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Client")
        verify(!root.isShown("Value"))
        mouseClick(root.search(root.reachable("Client"), "Add"))
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Name")
        root.write("Omar")
        keyClick(Qt.Key_Return)
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Value")
        root.write("5")
        root.press("Credit card") // instead of cash
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Value" && (window.activeFocusItem as TextField).selectedText === "5")
        root.press("Confirm")
        root.named("Do you want to confirm it permanently?") // and nothing about a payment of 0
        root.press("Cancel")
        root.press("Cancel")
        tryVerify(() => !root.isShown("Payment methods") && !root.isShown("Cancel"))
    }
    function test_escapeAsksBeforeATypedVoucherIsLost() {
        Forms.show("Documents/VoucherDialog", { type: "PaymentIn" }, () => {})
        root.press("Cash")
        tryVerify(() => window.activeFocusItem === root.named("Value"))
        root.write("5")
        keyClick(Qt.Key_Escape)
        root.press("No")
        tryVerify(() => !root.isShown("No"))
        keyClick(Qt.Key_Escape)
        root.press("Yes")
        tryVerify(() => !root.isShown("Payment methods") && !root.isShown("Cancel"))
    }
    function test_purchaseByFewKeys() {
        root.start("Purchase bill")
        root.addTea(10)
        root.doubleClick("Tea 10")
        tryVerify(() => window.activeFocusItem === root.named("Quantity"))
        root.write("3")
        keyClick(Qt.Key_Tab)
        root.write("7")
        keyClick(Qt.Key_Return)
        tryVerify(() => page.opened.current.total === 21)
        tryVerify(() => !root.isShown("Discount on the total"))
        root.named("Notes").forceActiveFocus(Qt.TabFocusReason)
        for (let i = 0; i < 3; ++i)
            keyClick(Qt.Key_Tab)
        compare(window.activeFocusItem, root.named("Confirm"))
        page.opened.close(page.opened.current.key)
    }
    function test_aPurchaseIsNotToBeConfirmedWithoutItsSupplierUnseen() {
        const height = window.height, question = "Are you sure you want to confirm the bill permanently?"
        window.height = 500 // where the lines take the room of the header
        root.start("Purchase bill")
        root.addTea(10)
        const purchase = page.opened.current
        root.press("Confirm")
        root.named("No supplier is named, so the bill will be on nobody’s account.\n" + question)
        root.press("Cancel")
        verify(!purchase.headerExpanded)
        purchase.client = { id: "dddddddddddddddddddddddd", name: "Nile" }
        root.press("Confirm")
        root.named(question)
        root.press("Cancel")
        tryVerify(() => !root.isShown(question))
        page.opened.close(purchase.key)
        window.height = height
    }
    function test_countSaysWhatItHasOfAnItem() {
        const counted = "Counted so far. The quantity that you type is added to it:"
        root.start("Inventory count")
        root.pickTea(10, null)
        tryVerify(() => window.activeFocusItem === root.named("Quantity"))
        verify(!root.isShown(counted))
        root.write("36")
        keyClick(Qt.Key_Return)
        tryVerify(() => page.opened.current.quantity === 36 && !root.isShown("Current quantity (in the program):"))
        root.pickTea(10, null)
        root.named(counted)
        root.named("36")
        root.press("Cancel")
        page.opened.close(page.opened.current.key)
    }
    function test_transferGoesToAnotherAccount() {
        root.start("Money transfer")
        const goal = page.opened.current.toFundAccount.id
        root.press("Cash")
        const transfer = DocumentActions.recordOf(page.opened.current)
        verify(transfer.payments[0].fundAccount.id !== goal)
        compare(transfer.toFundAccount.id, goal)
        page.opened.current.toFundAccount = transfer.payments[0].fundAccount // the other way round
        compare(DocumentActions.recordOf(page.opened.current).payments[0].fundAccount.id, goal)
        page.opened.close(page.opened.current.key)
    }
    function test_aTabAndBackKeepTheSearch() {
        const search = root.named("Search")
        search.forceActiveFocus(Qt.TabFocusReason)
        root.write("rent")
        root.start("Loss")
        page.opened.currentIndex = -1
        compare(search.text, "rent")
        page.opened.currentIndex = 0
        page.opened.close(page.opened.current.key)
        page.visible = false // another section
        page.visible = true
        compare(search.text, "")
    }
    function test_confirmingInTheListLeadsToTheNextRow() {
        for (const title of ["cup", "plate"]) {
            root.start("Inventory count")
            root.writeInto("Title", title)
            root.press("Temporary save")
            tryVerify(() => Messages.rowCount() === 1)
            root.closeMessages()
            page.opened.close(page.opened.current.key)
        }
        mouseClick(root.settled(root.search(root.named("plate (2)"), "Confirm")))
        root.named("Do you want to confirm it permanently?")
        root.press("Confirm")
        tryVerify(() => window.activeFocusItem?.Accessible.name.startsWith("cup"))
        keyClick(Qt.Key_Return)
        tryVerify(() => page.opened.current?.title === "cup")
        page.opened.close(page.opened.current.key)
    }
    function test_voucher() {
        root.start("Payment in")
        root.press("Cash")
        root.press("Confirm")
        root.named("The total value is zero. Do you want to continue?")
        root.press("Cancel")
        tryVerify(() => !root.isShown("The total value is zero. Do you want to continue?"))
        root.writeInto("Value", "25.5")
        root.writeInto("Title", "rent")
        root.press("Temporary save")
        tryVerify(() => page.opened.current.stored && !page.opened.current.busy)
        verify(!page.opened.current.confirmed)

        root.confirm()
        tryVerify(() => page.opened.count === 0)
        root.named("rent (1)")
        root.named("Confirmed")
    }
    function test_narrowVoucherLeadsFromTheMethodToItsValue() {
        const width = window.width
        window.width = 800
        root.start("Payment in")
        root.press("Payment methods")
        root.press("Cash")
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Value")
        root.press("Cancel")
        root.press("Yes")
        tryVerify(() => page.opened.count === 0 && !root.isShown("Yes")) // which takes the clicks while it leaves
        window.width = width
    }
    function test_closesWithManyLines() {
        const height = window.height
        window.height = 700
        root.start("Sale bill")
        for (let i = 10; i < 30; ++i)
            root.addTea(i)
        verify(!root.isShown("External number")) // the lines need its room
        root.press("Cancel")
        root.press("Yes")
        tryVerify(() => page.opened.count === 0 && !root.isShown("Yes"))
        wait(100)
        window.height = height
    }
    function test_anotherDayKeepsTheTime() {
        root.start("Loss")
        const before = page.opened.current.date
        root.press("Document date")
        tryVerify(() => window.activeFocusItem !== root.named("Document date"))
        keyClick(Qt.Key_Return) // the same day
        tryVerify(() => window.activeFocusItem === root.named("Document date"))
        compare(page.opened.current.date.getTime(), before.getTime())
        page.opened.close(page.opened.current.key)
    }
    function test_transferNeedsItsGoal() {
        root.start("Money transfer")
        verify(!!page.opened.current.toFundAccount.id, "the shop has a usual one")
        page.opened.current.toFundAccount = {}
        ignoreWarning("Please complete required fields: toFundAccount")
        root.press("Confirm")
        tryVerify(() => Messages.rowCount() === 1)
        root.closeMessages()
        compare(page.opened.current.stored, false)
        root.press("Cancel")
        tryVerify(() => page.opened.count === 0)
    }
    function test_deletedComesBackAndGoesForGood() {
        root.start("Loss")
        root.writeInto("Title", "broken")
        root.press("Temporary save")
        tryVerify(() => Messages.rowCount() === 1) // it says that it doesn't count yet
        root.closeMessages()
        verify(page.opened.current.stored)
        const id = page.opened.current.key
        page.opened.currentIndex = -1
        DocumentActions.remove(id)
        root.press("Yes")
        tryVerify(() => page.opened.count === 0) // it can't be saved any more
        DocumentActions.restore(id)
        tryVerify(() => Messages.rowCount() === 1)
        root.closeMessages()
        root.named("broken (1)")
        DocumentActions.copy(id)
        tryVerify(() => page.opened.count === 1)
        compare(page.opened.current.title, "broken")
        compare(page.opened.current.stored, false)
        page.opened.close(page.opened.current.key)
    }
}
