import QtQuick
import Talvoro.Session
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ItemForm"

    readonly property var items: Session.lists.items
    property var saved: null

    function open(id: string) {
        Forms.open(root.items, id, record => root.saved = record)
        tryVerify(() => root.focusName() === "Name" && root.named("Save").enabled)
    }
    function focusName(): string { return window.activeFocusItem?.Accessible.name ?? "" }
    function type(text: string) { Keyboard.type(text, 120) }
    function scan(code: string) {
        Keyboard.rest(500) // nobody changes from the keys to the scanner at its speed
        Keyboard.scan(code)
    }
    function cleanup() {
        tryVerify(() => !root.isShown("Save"))
        root.closeMessages()
    }

    function test_manyByKeyboardAlone() {
        root.open("")
        for (const [name, code, price] of [["Tea", "11", "2"], ["Rice", "12", "3.5"], ["Salt", "", "1"]]) {
            tryVerify(() => root.focusName() === "Name")
            root.type(name)
            keyClick(Qt.Key_Return)
            tryVerify(() => root.focusName() === "Code")
            if (code !== "") { // as a scanner does it
                root.type(code)
                keyClick(Qt.Key_Return)
            }
            keyClick(Qt.Key_Return)
            tryVerify(() => root.focusName() === "Price")
            root.type(price)
            if (name === "Salt")
                break
            root.saved = null
            keyClick(Qt.Key_Return, Qt.ControlModifier)
            tryVerify(() => root.focusName() === "Name" && (window.activeFocusItem as TextField).text === "")
            verify(!root.isShown("Field required"))
        }
        keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("Save"))
        root.items.load()
        tryVerify(() => root.items.loaded)
    }
    function addMilk(code: string) {
        root.saved = null
        root.open("")
        root.type("Milk")
        keyClick(Qt.Key_Return)
        root.type(code)
        for (let i = 0; i < 3; ++i)
            keyClick(Qt.Key_Return)
        tryVerify(() => root.saved?.name === "Milk" && !root.isShown("Save"))
    }
    function test_aTakenCodeStaysUntilItIsPutRight_data(): var { return [{ tag: "by an item", code: "77", deleted: false }, { tag: "by a deleted one", code: "78", deleted: true }] }
    function test_aTakenCodeStaysUntilItIsPutRight(row: var) {
        root.addMilk(row.code)
        if (row.deleted) {
            const gone = root.saved.id
            root.items.remove([gone])
            tryVerify(() => !!root.items.record(gone).deletedAt || !root.items.record(gone).id)
        }
        root.saved = null
        root.open("")
        root.type("Cream")
        keyClick(Qt.Key_Return)
        root.type(row.code)
        keyClick(Qt.Key_Return)
        tryVerify(() => Messages.rowCount() === 1)
        const reason = Messages.data(Messages.index(0, 0), Qt.UserRole + 3)
        verify(reason.includes("Milk") && reason.includes("deleted") === row.deleted, reason)
        root.closeMessages()
        root.press("Save")
        tryVerify(() => Messages.rowCount() === 1)
        verify(root.isShown(row.code) && root.saved === null)

        root.named("Code").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Backspace)
        root.type("9" + row.code)
        keyClick(Qt.Key_Return)
        root.named("9" + row.code)
        tryVerify(() => {
            if (root.isShown("Save") && !root.isFading()) // until it is known that the new code is free
                root.press("Save")
            return root.saved !== null
        })
        compare(root.saved.codes, ["9" + row.code])
    }
    function test_aScanIsItsCodeWhereverTheFocusIs() {
        root.open("")
        root.type("Soap")
        root.scan("6281000000017")
        root.named("6281000000017")
        compare([root.focusName(), (window.activeFocusItem as TextField).text], ["Name", "Soap"])
        root.press("Details & pictures")
        root.scan("6281000000024")
        root.named("6281000000024")
        root.saved = null
        root.press("Save")
        tryVerify(() => root.saved !== null)
        compare(root.saved.codes, ["6281000000017", "6281000000024"])

        const soap = root.saved.id
        root.saved = null
        root.open(soap) // its own codes are free
        wait(200)
        compare(Messages.rowCount(), 0)
        root.press("Save")
        tryVerify(() => root.saved !== null)
    }
    function test_aCodeTypedLastIsTheItemsOwn() {
        root.open("")
        root.type("Cumin")
        keyClick(Qt.Key_Return)
        root.type("88")
        keyClick(Qt.Key_Return, Qt.ControlModifier)
        tryVerify(() => root.focusName() === "Name" && (window.activeFocusItem as TextField).text === "")
        root.type("Mint")
        keyClick(Qt.Key_Return)
        root.type("88")
        keyClick(Qt.Key_Return)
        tryVerify(() => Messages.rowCount() > 0)
        compare(Messages.rowCount(), 1) // about Mint
        keyClick(Qt.Key_Escape)
        root.press("Yes")
    }
    function test_aNewItemSaysWhatItHasFromTheLastOne() {
        root.open("")
        root.press("Settings")
        root.press("Service")
        root.press("General info")
        root.named("Settings: Service")
        keyClick(Qt.Key_Escape)
        root.press("Yes")
    }
    function test_priceAndMarkupFollowEachOther() {
        root.open("")
        root.type("Coffee")
        const discount = { type: "Value", value: 2 }
        const form = (window.activeFocusItem.parent.parent.parent as FormField).editor
        form.set("costPrice", 8)
        form.set("salePriceList.0", Object.assign(form.value("salePriceList.0"), { value: 12, discount: discount }))
        tryCompare(root.named("Price"), "text", "10")
        tryCompare(root.named("Markup"), "text", "25")
        root.named("Markup").forceActiveFocus(Qt.TabFocusReason)
        root.type("50")
        compare(form.value("salePriceList.0.value"), 14)
        compare(root.named("Price").text, "12")
        root.named("Price").forceActiveFocus(Qt.TabFocusReason)
        root.type("9")
        compare(form.value("salePriceList.0.value"), 11)
        root.named("Delete").clicked()
        tryVerify(() => Messages.rowCount() === 1) // an item has a price
        root.press("Save")
        tryVerify(() => root.saved?.name === "Coffee")
        compare(root.saved.defaultSalePrice.value, 11)
    }
}
