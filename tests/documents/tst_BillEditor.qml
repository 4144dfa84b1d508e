import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "BillEditor"

    readonly property OpenDocuments bills: Session.lists.documents.till
    readonly property OpenDocument bill: bills.current

    function addItem(name: string, price: real) {
        const value = { value: price, price: { id: "aaaaaaaaaaaaaaaaaaaaaaaa", name: "Retail" }, id: "bbbbbbbbbbbbbbbbbbbbbbbb" }
        const count = bill.lineCount
        bills.addItem({ id: "cccccccccccccccccccccc" + (10 + count), name: name, costPrice: 1, isService: true, isActive: true, isSalable: true, isQuantityDividable: true,
                        salePriceList: [value], defaultSalePrice: value, codes: [], tags: [], itemNotes: [], taxes: [], media: [], supportedPrintStations: [] })
        tryVerify(() => bill.lineCount === count + 1)
    }

    function test_leadsTheKeysToTheLastLine() {
        addItem("Tea", 10)
        addItem("Delivery", 5)
        named("Notes").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Tab, Qt.ShiftModifier)
        keyClick(Qt.Key_Return)
        compare(named("Quantity"), window.activeFocusItem)
        write("3")
        keyClick(Qt.Key_Return)
        tryVerify(() => bill.total === 25)
        tryVerify(() => !isShown("Discount on the total"))
        bills.close(bill.key)
    }
    function test_keysChangeALine() {
        addItem("Tea", 10)
        addItem("Delivery", 5)
        named("Notes").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Tab, Qt.ShiftModifier)
        keyClick(Qt.Key_Plus)
        tryVerify(() => bill.total === 20)
        keyClick(Qt.Key_Up)
        keyClick(Qt.Key_Plus)
        keyClick(Qt.Key_Plus)
        keyClick(Qt.Key_Minus)
        tryVerify(() => bill.total === 30)
        keyClick(Qt.Key_Delete)
        press("Yes")
        tryVerify(() => bill.lineCount === 1 && bill.total === 10)
        bills.close(bill.key)
    }
    function test_tellsTwoOfAnItemApart() {
        addItem("Tea", 10)
        doubleClick("Tea")
        named("Kitchen ticket notes")
        named("Notes").forceActiveFocus()
        write("no sugar")
        press("Save")
        compare(cutTexts(settled(named("* no sugar")).parent), [])
        press("-")
        named("Are you sure you want to delete " + Translator.isolated("Tea * no sugar") + "?")
        press("Yes")
        tryVerify(() => bill.lineCount === 0)
        bills.close(bill.key)
    }
    function test_unfoldsItsHeaderWhereThereIsRoom() {
        window.height = 500
        addItem("Tea", 10)
        tryVerify(() => !bill.headerExpanded)
        window.height = 1000
        tryVerify(() => bill.headerExpanded)
        press("Bill header")
        verify(!bill.headerExpanded)
        addItem("Delivery", 5)
        verify(!bill.headerExpanded, "its user has closed it")
        window.height = 700
        bills.close(bill.key)
    }
    function test_scannedCodeIsNoQuantity() {
        addItem("Tea", 10)
        doubleClick("Tea")
        const quantity = named("Quantity")
        tryVerify(() => quantity.activeFocus)
        for (const text of ["1", ""]) {
            quantity.selectAll()
            write(text)
            Keyboard.scan("6281000000017")
            verify(isShown("Discount on the total"))
            compare(quantity.text, text)
            compare(quantity.value, 1)
        }
        write("3") // in its place
        keyClick(Qt.Key_Return)
        tryVerify(() => bill.total === 30)
        tryVerify(() => !isShown("Discount on the total"))
        bills.close(bill.key)
    }
    function test_theQuantityFollowsATypedSum() {
        addItem("Tomatoes", 3)
        doubleClick("Tomatoes")
        const quantity = named("Quantity"), sum = named("Sum")
        tryVerify(() => quantity.activeFocus)
        write("1.2345")
        sum.forceActiveFocus(Qt.TabFocusReason)
        write("7.50")
        compare(quantity.text, "2.5")
        compare(sum.text, "7.50")
        compare(sum.cursorPosition, 4)
        Keyboard.scan("6281000000017")
        compare(quantity.text, "2.5")
        sum.selectAll()
        write("")
        compare(sum.text, "")
        compare(quantity.value, 1.2345, "more exact than its rounded sum tells")
        press("Cancel")
        tryVerify(() => !isShown("Discount on the total"))
        bills.close(bill.key)
    }
    function test_sellsByHand() {
        addItem("Tea", 10)
        addItem("Delivery", 5)
        named("Tea")
        press("+") // the last line's
        tryVerify(() => bill.total === 20)
        verify(isShown("Total 20"))

        doubleClick("Delivery")
        compare(named("Quantity"), window.activeFocusItem)
        write("4")
        press("Save")
        tryVerify(() => bill.total === 30)
        tryVerify(() => !isShown("Discount on the total")) // the dialog has names of the page

        doubleClick("Delivery")
        named("Discount on the total")
        named("Sum").forceActiveFocus()
        write("50")
        keyClick(Qt.Key_Return)
        tryVerify(() => bill.total === 60)
        tryVerify(() => !isShown("Discount on the total"))

        named("Discount").forceActiveFocus()
        write("6")
        tryVerify(() => bill.total === 54)
        verify(isShown("Total 54"))

        press("Delete")
        press("Yes")
        tryVerify(() => bill.lineCount === 1)
        bills.close(bill.key)
    }

    BillEditorBody { id: editor; anchors.fill: parent; document: root.bill }
}
