import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Papers"

    readonly property var price: ({ id: "p1", value: 20, price: { id: "l1", name: "Retail" }, discount: { type: "Percentage", value: 10 } })
    readonly property var item: ({ id: "i1", name: "Green tea", codes: ["6291001234561", "123"], salePriceList: [root.price], defaultSalePrice: root.price })
    readonly property var bill: ({
        type: "Sale", number: 15, date: "2026-05-01T13:05:00.000", by: { firstName: "Salem" },
        items: [{ itemId: "i1", name: "Green tea", quantity: 2, effectivePrice: root.price, inventory: { name: "Store" } }]
    })

    function picture(file: string) { grabImage(root.window.contentItem.parent).save(file) }

    function test_label() {
        Forms.show("Printing/ItemLabelDialog", { item: root.item })
        root.named("Item label (Green tea)")
        wait(1500)
        root.picture("/tmp/label.png")
        root.press("Close")
    }
    function test_preview() {
        Forms.show("Printing/DocumentPreview", { document: root.bill })
        wait(2500)
        root.picture("/tmp/preview.png")
        root.press("Print")
        wait(1000)
        root.picture("/tmp/pick.png")
        root.press("Cancel")
        wait(500)
        root.press("Close")
        wait(500)
    }
}
