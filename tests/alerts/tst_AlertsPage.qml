import QtQuick
import Talvoro.Alerts
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Session
import "../testing"

UiTestCase {
    id: root

    name: "AlertsPage"

    readonly property RecordList list: Session.lists.alerts

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: page; AlertsPage { anchors.fill: parent; focus: true } }

    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function choose(name: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason) // it may lie out of sight
        keyClick(Qt.Key_Space)
    }
    /// The alert with a title, once there is one.
    function alert(title: string): var {
        let found = null
        tryVerify(() => {
            found = root.list.ids().map(id => root.list.record(id)).find(record => record.title === title) ?? null
            return found !== null
        })
        return found
    }

    function test_formFollowsTheType() {
        createTemporaryObject(page, place)
        root.press("Add")
        root.fill("Alert title", "buy tea")
        verify(!root.named("Save").enabled)
        root.press("Expiration")
        root.press("By value")
        tryVerify(() => root.isShown("Trigger value") && !root.isShown("Trigger date and time"))
        verify(root.isShown("This field is required"))
        root.fill("Trigger value", "5")
        verify(root.isShown("This field is required"), "nobody could say which value an own alert means")
        verify(!root.named("Save").enabled)
        root.choose("Client")
        verify(!root.named("Save").enabled)
        root.choose("Stock level")
        tryVerify(() => !root.isShown("This field is required") && !root.isShown("Client"))
        root.press("Save")
        const saved = root.alert("buy tea")
        compare([saved.type, saved.category, saved.referenceType, saved.triggerValue, saved.isActive], ["valueBased", "stockLevel", null, 5, true])
        tryVerify(() => !root.isShown("Save") && root.isShown("buy tea") && root.isShown("Stock level") && root.isShown("Active"))
    }

    function test_buyerSetsWhenGoodsExpire() {
        const value = { value: 3, price: { id: "aaaaaaaaaaaaaaaaaaaaaaaa", name: "Retail" }, id: "bbbbbbbbbbbbbbbbbbbbbbbb" }
        const opened = Session.lists.documents.opened
        DocumentActions.openNew("Purchase")
        tryVerify(() => opened.current !== null)
        opened.addItem({ id: "cccccccccccccccccccccccc", name: "Milk", quantity: 1, costPrice: 1, isActive: true, isSalable: true, isQuantityDividable: true, salePriceList: [value],
                         defaultSalePrice: value, codes: [], tags: [], itemNotes: [], taxes: [], media: [], supportedPrintStations: [] })
        tryVerify(() => opened.current.lineCount === 1)
        opened.current.editLine(opened.current.lineAt(0))
        root.press("Set expiration alert")
        root.named("Next month")
        keyClick(Qt.Key_PageDown)
        keyClick(Qt.Key_Return)
        root.press("Confirm")
        const saved = root.alert("Item expiration alert")
        compare([saved.category, saved.referenceType, saved.referenceIds[0]], ["expiration", "item", "cccccccccccccccccccccccc"])
        verify(new Date(saved.triggerDate) > new Date())
        tryVerify(() => !root.isShown("Confirm")) // the clock has a "Cancel", too
        root.press("Cancel")
        tryVerify(() => !root.isShown("Cancel"))
    }
}
