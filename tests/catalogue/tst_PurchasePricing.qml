import QtQuick
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "PurchasePricing"

    /// The item whose name has the focus, which is in view.
    function current(): string { return window.activeFocusItem.Accessible.name }

    function test_aLongPurchaseByKeysAlone() {
        const items = Array.from({ length: 300 }, (_, i) => ({ itemId: String(i), name: "item " + i, averageCost: 3, previousCost: 2, newCost: 4, costPrice: 4, salePriceList: [] }))
        Forms.show("Catalogue/ChangeItemPricingDialog", { items: items }, () => {})
        root.press("Previous cost")
        root.named("item 0").forceActiveFocus(Qt.TabFocusReason)
        for (let i = 1; i <= 30; ++i) {
            keyClick(Qt.Key_Tab)
            tryVerify(() => root.current() === "item " + i, root.current())
        }
        verify(!root.isShown("item 299"), "each takes its time to be made")
        keyClick(Qt.Key_Return)
        tryVerify(() => root.isShown("Previous cost (2)"))
        root.press("Cancel")
        tryVerify(() => !root.isShown("item 0"))
    }
    function test_anEmptiedNumberStays() {
        const price = { id: "1", value: 12, discount: { type: "Value", value: 2 }, price: { id: "2", name: "Retail" } }
        Forms.show("Catalogue/ChangeItemPricingDialog", { items: [{ itemId: "1", name: "Tea", averageCost: 3, previousCost: 2, newCost: 4, costPrice: 8, salePriceList: [price] }] }, () => {})
        for (const [name, text] of [["Cost price", "8"], ["Retail", "10"], ["Markup", "25"]]) {
            const field = root.named(name) as TextField
            field.forceActiveFocus(Qt.TabFocusReason)
            root.write("15")
            keyClick(Qt.Key_Backspace)
            keyClick(Qt.Key_Backspace)
            compare(field.text, "")
            keyClick(Qt.Key_Tab)
            compare(field.text, text)
        }
        root.press("Cancel") // asks nothing: all is as it was
        tryVerify(() => !root.isShown("Tea"))
    }
}
