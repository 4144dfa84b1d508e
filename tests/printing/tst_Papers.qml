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

    function choose(field: string, entry: string) {
        root.press(field)
        root.press(entry)
        tryVerify(() => !root.isShown(entry))
    }
    function paperIn(place: Item): Item {
        for (let i = 0; i < place.children.length; ++i)
            if (place.children[i] instanceof PaperView)
                return place.children[i]
        return null
    }
    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }

    function test_label() {
        Forms.show("Printing/ItemLabelDialog", { item: root.item })
        for (const width of [".", "58"]) { // who types ".5" passes by what is no number yet
            root.fill("Width", width)
            root.press("Save settings")
            tryVerify(() => Session.preferences.itemLabelSettings.paperWidth === (Number(width) || 0))
            tryVerify(() => Messages.rowCount() === 1)
            Messages.close(Messages.data(Messages.index(0, 0), Qt.UserRole))
        }
        root.press("Print")
        root.press("Till printer")
        tryVerify(() => !root.isShown("Till printer"))
        root.press("Close")
        tryVerify(() => !root.isShown("Width"))
    }
    function test_preview() {
        for (const station of ["Front desk", "Store room"]) { // a single one is not asked for
            Forms.open(Session.lists.printStations, "")
            root.fill("Print station name", station)
            root.choose("Printer", "Till printer")
            root.press("Save")
            tryVerify(() => !root.isShown("Save"))
        }

        Forms.show("Printing/DocumentPreview", { document: root.bill })
        root.named("Sale bill (15)")
        tryVerify(() => root.named("Print").visualFocus)
        const pages = (root.paperIn(root.named("Print").parent.parent) as PaperView).keys.view
        tryVerify(() => pages.contentHeight > pages.height)
        const top = -24 // its margin
        tryCompare(pages, "contentY", top)
        keyClick(Qt.Key_PageDown)
        verify(pages.contentY > top)
        pages.forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Home)
        compare(pages.contentY, top)
        root.choose("Paper size", "Roll 80")
        compare(Session.preferences.reportFormat, "roll80")
        root.press("Print")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Front desk")
        keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("Front desk"))
        root.press("Close")
        tryVerify(() => !root.isShown("Print"))
        compare(Messages.rowCount(), 0) // nothing failed
    }
}
