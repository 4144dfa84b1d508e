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
    function test_aTakenCodeNamesItsItem() {
        root.open("")
        root.type("Milk")
        keyClick(Qt.Key_Return)
        root.type("77")
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Return)
        tryVerify(() => root.saved?.name === "Milk" && !root.isShown("Save"))

        root.open("")
        root.type("Cream")
        keyClick(Qt.Key_Return)
        root.type("77")
        keyClick(Qt.Key_Return)
        tryVerify(() => Messages.rowCount() === 1)
        verify(Messages.data(Messages.index(0, 0), Qt.UserRole + 3).includes("Milk"))
        tryVerify(() => !root.isShown("77"))
        keyClick(Qt.Key_Escape)
        root.press("Yes")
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
