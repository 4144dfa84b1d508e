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
}
