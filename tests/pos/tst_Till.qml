import QtQuick
import QtTest
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Pos
import Talvoro.Session
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Till"

    readonly property OpenDocuments bills: Session.lists.documents.till
    readonly property OpenDocument bill: bills.current

    PosPage { id: page; anchors.fill: parent; focus: true }
    RecordEditor { id: editor; list: Session.lists.items; onFailed: message => console.warn(message) }
    SignalSpy { id: saved; target: editor; signalName: "saved" }
    SignalSpy { id: sold; target: Session.lists.documents; signalName: "added" }

    function initTestCase() {
        tryVerify(() => editor.ready)
        editor.set("name", "Tea")
        editor.set("codes", ["6001000000017", "1001"])
        editor.set("isService", true) // of which there is always enough
        editor.set("salePriceList.0.value", 10)
        editor.save()
        tryCompare(saved, "count", 1)
    }
    function init() {
        resize(1200)
        sold.clear()
        closeMessages()
    }
    function resize(width: real) {
        window.width = width
        wait(300) // the keys of a test wait for the new layout, those of a scanner don't
    }
    function scanTea() {
        const before = bill.total
        Keyboard.scan("6001000000017")
        tryVerify(() => bill.total === before + 10)
    }

    function test_tenSalesByKeysAlone() {
        for (let i = 1; i <= 10; ++i) {
            const key = bill.key
            scanTea()
            scanTea()
            keyClick(Qt.Key_F12)
            tryVerify(() => bill.key !== key)
            compare(bill.lineCount, 0)
        }
        tryCompare(sold, "count", 20) // each with its voucher
    }
    function test_aBillOnHoldTakesNothingUntilItIsClicked() {
        scanTea()
        const onHold = bill
        press("New sale")
        scanTea()
        keyClick(Qt.Key_F12)
        tryVerify(() => bills.current === onHold)
        verify(isShown("On hold"))
        keyClick(Qt.Key_F12)
        named("Click on the bill on hold first, then try again.")
        Keyboard.scan("6001000000017")
        tryVerify(() => bill !== onHold && bill.total === 10)
        verify(!isShown("On hold"))
        compare(onHold.total, 10)
        bills.close(bill.key)
        press("On hold")
        scanTea()
        compare(onHold.total, 20)
        keyClick(Qt.Key_F12)
        tryVerify(() => bills.count === 1 && bill.lineCount === 0)
        tryCompare(sold, "count", 4)
    }
    function test_whatIsGivenBackIsNobodysDebt() {
        press("Return")
        scanTea()
        press("Pay with")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Cash")
        write("510")
        press("Pay")
        named("Take the change")
        compare(["Keep it for the client", "Let the client owe it"].filter(answer => isShown(answer)), [])
        press("Cancel")
        tryVerify(() => !isShown("Take the change"))
        press("Cancel")
        tryVerify(() => !isShown("Pay"))
        bills.close(bill.key)
    }
    function test_whatIsTypedReachesTheFieldThatWasClicked() {
        scanTea()
        const onHold = bill
        press("New sale")
        scanTea()
        keyClick(Qt.Key_F12)
        tryVerify(() => bills.current === onHold && isShown("On hold") && !isFading())
        mouseClick(named("Notes"))
        tryVerify(() => !isShown("On hold"))
        Keyboard.type("peanut allergy", 120)
        compare(bill.notes, "peanut allergy")

        press("Pay with")
        press("Cancel")
        tryVerify(() => !isFading() && bill.editable)
        Keyboard.type("tea", 120) // for the search
        compare(bill.notes, "peanut allergy")
        tryCompare(window.activeFocusItem, "text", "tea")

        named("Discount").forceActiveFocus(Qt.TabFocusReason)
        Keyboard.type("5", 120)
        press("Pay with")
        press("Cancel")
        tryVerify(() => !isFading() && bill.editable)
        Keyboard.type("2", 120) // haggled on: no goods are called so
        tryCompare(bill, "total", 8)
        keyClick(Qt.Key_F12)
        tryVerify(() => bill.lineCount === 0)
    }
    function test_byMouseAloneAndWhateverHasTheFocus() {
        press("Tea")
        tryCompare(bill, "total", 10)
        press("+")
        tryCompare(bill, "total", 20)
        named("Cash").forceActiveFocus(Qt.TabFocusReason)
        Keyboard.scan("6001000000017") // its Enter must not press the button
        tryCompare(bill, "total", 30)
        compare(sold.count, 0)
        const key = bill.key
        press("Cash")
        tryVerify(() => bill.key !== key)
    }
    function test_aScanAnswersNothingAndWaits() {
        scanTea()
        const key = bill.key
        for (const code of ["1001", "6001000000017"]) {
            for (const [question, no] of [["Delete", "No"], ["Close", "Cancel"], ["Pay with", "Cancel"], ["Tea", "Cancel"]]) {
                const before = bill.total
                closeMessages() // they have buttons to close, too
                wait(0)         // and go with the next event
                if (question === "Delete")
                    press("Show menu")
                question === "Tea" ? doubleClick(question) : press(question)
                tryVerify(() => isShown(no), question)
                tryVerify(() => !isFading())
                wait(100) // a pause between the last key and the code
                const focus = window.activeFocusItem, text = (focus as TextField)?.text
                Keyboard.scan(code)
                wait(150)
                compare(window.activeFocusItem, focus, question)
                compare((focus as TextField)?.text, text)
                compare(bill.total, before)
                press(no)
                tryVerify(() => bill.total === before + 10, question)
                tryVerify(() => !isShown(no))
            }
        }
        compare(bill.key, key)
        bills.close(key)
    }
    function test_tellsOfASaleWhenTheNextItemWasScannedMeanwhile() {
        scanTea()
        const key = bill.key
        press("Pay with")
        named("Still to pay:")
        const cash = named("Cash") as TextField
        tryVerify(() => cash.activeFocus)
        write("10")
        wait(100) // a pause between the last key and the code
        Keyboard.scan("6001000000017")
        wait(150)
        press("Pay")
        tryVerify(() => bill.key !== key && bill.total === 10)
        const print = "Print " + Translator.isolated("sale bill")
        named(print)
        wait(100)
        verify(isShown(print))
        scanTea()
        tryVerify(() => !isShown(print), "it lies on the lines")
        bills.close(bill.key)
    }
    function test_messagesCoverNoLine() {
        resize(1366)
        const key = bill.key
        const value = { value: 4, price: { id: "aaaaaaaaaaaaaaaaaaaaaaaa", name: "Retail" }, id: "bbbbbbbbbbbbbbbbbbbbbbbb" }
        for (let i = 0; i < 12; ++i)
            bills.addItem({ id: "cccccccccccccccccccccc" + (10 + i), name: "Tea " + i, costPrice: 1, isService: true, isActive: true, isSalable: true,
                            isQuantityDividable: true, salePriceList: [value], defaultSalePrice: value, codes: [], tags: [], itemNotes: [], taxes: [], media: [], supportedPrintStations: [] })
        tryVerify(() => bill.lineCount === 12)
        Messages.showErrorToast("no paper")
        Messages.showInfoFlash("no coins")
        const bottomOf = name => Math.round(settled(named(name)).mapToItem(null, 0, named(name).height).y)
        tryVerify(() => bottomOf("Tea 11") <= settled(named("no coins")).mapToItem(null, 0, 0).y)
        verify(bottomOf("no paper") <= settled(named("Notes")).mapToItem(null, 0, 0).y)
        press("Pay with") // its buttons may lie where the messages are
        tryVerify(() => bottomOf("no coins") < 120)
        press("Cancel")
        bills.close(key)
    }
    function test_manyBillsStayInReach() {
        resize(1366)
        const inView = name => {
            const tab = settled(named(name)), strip = tab.parent.parent.parent, x = tab.mapToItem(strip, 0, 0).x
            return x > -1 && x + tab.width < strip.width + 1
        }
        const names = ["Ali", "Mohammed Abdulrahman Al-Sharif", "Table 5", "Khaled Mahmoud Al-Mansouri", "Fatima Zahra Benabdallah", "Omar", "Youssef Abdelkader Bouazizi"]
        bill.title = names[0]
        for (const name of names.slice(1)) {
            press("New sale")
            tryVerify(() => bill.title === "")
            bill.title = name
            if (bills.count === 4)
                tryVerify(() => names.slice(0, 4).every(inView), "four fit")
        }
        tryVerify(() => inView(names[6]))
        const strip = named(names[6])
        verify(!inView(names[0]))
        mouseWheel(strip, 5, 5, 0, 1200)
        tryVerify(() => inView(names[0]))
        press(names[0])
        compare(bill.title, names[0])
        while (bills.count > 1)
            bills.close(bill.key)
        bills.close(bill.key)
    }
    function test_theNextBillGetsNoDiscountThatNobodyMeant() {
        scanTea()
        const discount = named("Discount") as TextField
        discount.forceActiveFocus(Qt.TabFocusReason)
        write("2")
        compare(bill.total, 8)
        const key = bill.key
        press("New sale")
        keyClick("4") // looks for something
        tryCompare(window.activeFocusItem, "text", "4")
        compare(bill.total, 0)
        compare(discount.text, "0")
        bills.close(bill.key)
        bills.close(key)
    }
    function test_aDoubleClickOpensOneBill() {
        doubleClick("Return")
        wait(0)
        compare(bills.count, 2)
        compare(bill.type, "SaleReturn")
        bills.close(bill.key)
    }
    function test_namesABillByKeysAlone() {
        named("Sale bill").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Return)
        named("Title").forceActiveFocus(Qt.TabFocusReason)
        write("Ali")
        press("Save")
        tryCompare(bill, "title", "Ali")
        bills.close(bill.key)
    }
    function test_aDebtIsBookedByTheButtonAlone() {
        Forms.open(Session.lists.clients, "", null, { name: "Mona" })
        press("Save")
        tryVerify(() => !isShown("Save"))
        scanTea()
        press("On credit")
        doubleClick("Mona") // whoever slips can still take another
        tryCompare(named("Client"), "text", "Mona")
        Keyboard.scan("6001000000017")
        wait(150)
        compare(sold.count, 0)
        press("Save")
        tryCompare(sold, "count", 1)
        tryVerify(() => bill.total === 10) // the next customer's
        bills.close(bill.key)
    }
    function test_inANarrowWindow() {
        resize(900)
        scanTea()
        tryVerify(() => !isShown("Cash"))
        press("Cart")
        press("Cash")
        tryVerify(() => bill.total === 0)
        tryVerify(() => !isShown("Cash"))
        named("Tea")
    }
    function test_splitsABill() {
        scanTea()
        press("Pay with")
        named("Still to pay:")
        const cash = named("Cash") as TextField
        tryVerify(() => cash.activeFocus)
        keyClick(Qt.Key_Down)
        verify((named("Credit card") as TextField).activeFocus)
        cash.forceActiveFocus(Qt.TabFocusReason)
        write("4")
        press("Pay")
        press("No") // it doesn't add up
        tryVerify(() => !isShown("No"))
        cash.forceActiveFocus(Qt.TabFocusReason)
        write("10")
        press("Pay")
        tryVerify(() => bill.total === 0)
        tryCompare(sold, "count", 2)
    }
}
