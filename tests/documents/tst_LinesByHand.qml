import QtQuick
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Pos
import Talvoro.Session
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

/// "Scan, number, scan, number" through a shelf, a delivery or a customer's bill.
UiTestCase {
    id: root

    name: "LinesByHand"

    readonly property var codes: ({ Tea: "6281000000017", Milk: "6281000000024", Nails: "10.25", Meal: "6281000000048", Cheese: "8", Cups: "9" })
    readonly property var labels: ({ Cheese: "9990008005006", Cups: "9990009005005" }) ///< of 0.5 kg
    property string second ///< an inventory
    property int saves: 0

    DocumentsPage { id: page; anchors.fill: parent; focus: true }
    Component { id: till; PosPage { anchors.fill: parent; focus: true } }
    RecordEditor { id: items; list: Session.lists.items; onSaved: ++root.saves }
    RecordEditor { id: inventories; list: Session.lists.inventories; onSaved: ++root.saves }
    RecordEditor { id: scales; list: Session.lists.labelScales; onSaved: ++root.saves }

    function add(editor: RecordEditor, values: var) {
        tryVerify(() => editor.ready)
        editor.start()
        for (const key in values)
            editor.set(key, values[key])
        const before = root.saves
        editor.save()
        tryCompare(root, "saves", before + 1)
    }
    function initTestCase() {
        root.add(scales, { name: "Cheese counter" })
        root.add(inventories, { name: "Cellar" })
        for (const name in root.codes)
            root.add(items, { name: name, codes: [root.codes[name]], isQuantityDividable: name !== "Nails" && name !== "Cups", editOnSelection: name === "Meal", costPrice: 2, "salePriceList.0.value": 5 })
    }
    function cleanup() {
        root.closeMessages()
        Forms.closeAll()
        while (page.opened.count > 0)
            page.opened.close(page.opened.current.key)
    }

    function field(): TextField { return window.activeFocusItem as TextField }
    function isAsked(name: string): bool { return root.isShown(name) && field()?.Accessible.name === "Quantity" && !root.isFading() }
    readonly property var hands: ({
        scan: name => { // and waits for what it opens, as people do
            root.hands.scanOn(name)
            tryVerify(() => root.isAsked(name))
            wait(50)
        },
        scanOn: name => {
            Keyboard.rest(700)
            Keyboard.scan(root.labels[name] ?? root.codes[name] ?? name)
        },
        type: text => {
            Keyboard.rest(500)
            Keyboard.type(text, 150)
        },
        enter: () => {
            root.named("Quantity").forceActiveFocus(Qt.TabFocusReason)
            root.hands.type("\n")
            tryVerify(() => !root.isShown("Save"))
        },
        tap: () => {
            mouseClick(root.named("Quantity"), 15, 20)
            wait(50)
        },
        tapBeside: () => mouseClick(root.named("Quantity"), -10, 20),
        tab: () => keyClick(Qt.Key_Tab),
        erase: () => keyClick(Qt.Key_Backspace),
        places: () => {
            root.press("Inventory")
            root.named("Main")
        },
        leave: () => {
            keyClick(Qt.Key_Escape)
            tryVerify(() => !root.isFading())
        },
        choose: name => {
            root.press(name)
            tryVerify(() => !root.isFading())
        },
        away: () => {
            window.showMinimized()
            wait(50)
            window.show()
            window.requestActivate()
            tryVerify(() => window.active)
        },
        read: text => {
            tryVerify(() => root.message() === text, text + ": " + root.message())
            root.closeMessages()
        }
    })

    function test_eachItemHasItsOwnNumber_data() {
        const count = ["Inventory count"], loss = ["Loss"], purchase = ["Purchase bill"], sale = ["Sale return"]
        const leftOut = name => "read " + Translator.isolated(name) + " was left out, as no quantity was typed"
        const again = name => "read " + Translator.isolated(root.codes[name]) + " was not taken. Put right what is open here, then scan it again"
        return [
            { tag: "one after the other", types: [...count, ...loss, ...purchase], steps: ["scan Tea", "type 4", "scan Milk", "type 3", "enter"], lines: "Tea 4, Milk 3" },
            { tag: "with a tap into the field", types: count, steps: ["scan Tea", "type 12", "tap", "scan Milk", "type 3", "enter"], lines: "Tea 12, Milk 3" },
            { tag: "with a tap beside it", types: [...count, ...purchase], steps: ["scan Tea", "tapBeside", "type 12", "scan Milk", "type 3", "enter"], lines: "Tea 12, Milk 3" },
            { tag: "with a look at the inventories", types: loss, steps: ["scan Tea", "type 6", "places", "leave", "scan Milk", "type 3", "enter"], lines: "Tea 6, Milk 3" },
            { tag: "minimised", types: purchase, steps: ["scan Tea", "type 6", "away", "scan Milk", "type 3", "enter"], lines: "Tea 6, Milk 3" },
            { tag: "not counted", types: count, steps: ["scan Tea", "places", "leave", "scan Milk", leftOut("Tea"), "type 3", "enter"], lines: "Milk 3" },
            { tag: "none there", types: count, steps: ["scan Tea", "type 0", "scan Milk", "type 3", "enter"], lines: "Tea 0, Milk 3" },
            { tag: "nothing delivered", types: purchase, steps: ["scan Tea", "type 0", "scan Milk", leftOut("Tea"), "enter", leftOut("Milk")], lines: "" },
            { tag: "typed and taken back", types: purchase, steps: ["scan Tea", "type 4", "erase", "scan Milk", leftOut("Tea"), "type 3", "enter"], lines: "Milk 3" },
            { tag: "in another inventory", types: count, steps: ["scan Tea", "places", "choose Cellar", "type 5", "scan Milk", "read The inventory is " + Translator.isolated("Main") + " again. Choose another one if the goods lie elsewhere.", "type 3", "enter"], lines: "Tea 5, Milk 3" },
            { tag: "labels of a scale", types: [...loss, ...purchase, ...sale], steps: ["scan Cheese", "scan Cups", "scan Cheese", "scan Milk", "type 3", "enter"], lines: "Cheese 1, Cups 0.5, Milk 3" },
            { tag: "part of what can't be divided", types: count, steps: ["scan Nails", "type 2.5", "scanOn Tea", again("Tea"), "scanOn Tea", again("Tea"), "erase", "type 3", "scan Tea", "type 6", "scan Milk", "type 7", "enter"], lines: "Nails 3, Tea 6, Milk 7" },
            { tag: "part of what can't be divided, on a bill", types: purchase, steps: ["scan Nails", "type 2.5", "scanOn Tea", again("Tea"), "choose Round up", "scan Tea", "type 6", "scan Milk", "type 7", "enter"], lines: "Nails 3, Tea 6, Milk 7" },
            { tag: "not to be rounded", types: purchase, steps: ["scan Nails", "type 7", "tab", "tap", "type 2.5", "tab", "choose Ignore & keep previous", "enter"], lines: "Nails 7" },
            { tag: "a price first", types: purchase, steps: ["scan Tea", "tab", "type 1.5", "scan Tea", leftOut("Tea"), "type 4", "tab", "type 1.5", "scan Milk", "type 3", "enter"], lines: "Tea 4, Milk 3" },
            { tag: "with a discount", types: purchase, steps: ["scan Tea", "type 4", "choose %", "type 10", "scan Milk", "type 3", "enter"], lines: "Tea 4, Milk 3" },
            { tag: "a code with a point", types: count, steps: ["scan Nails", "type 7", "scan Nails", "type 3", "enter"], lines: "Nails 10" },
            { tag: "a sum", types: sale, steps: ["scan Nails", "tab", "type 20", "scan Milk", "enter"], lines: "Nails 4, Milk 1" },
            { tag: "twice", types: count, steps: ["scan Tea", "type 4", "scan Milk", "type 1", "scan Tea", "type 3", "scan Milk", "type 2", "enter"], lines: "Tea 7, Milk 3" },
            { tag: "twice at once", types: purchase, steps: ["scan Tea", "type 4", "scanOn Milk", "scan Milk", leftOut("Milk"), "type 3", "scan Tea", "type 2", "enter"], lines: "Tea 6, Milk 3" },
            { tag: "labels at once", types: count, steps: ["scan Cheese", "scanOn Cheese", "scanOn Cheese", "scan Cheese", "enter"], lines: "Cheese 2" },
            { tag: "an unknown code", types: loss, steps: ["scan Tea", "type 4", "scanOn 4711", "read No item found for " + Translator.isolated("4711"), "scan Milk", "type 3", "enter"], lines: "Tea 4, Milk 3" },
            { tag: "sold", types: sale, steps: ["scan Tea", "scan Milk", "type 3", "scan Tea", "enter"], lines: "Tea 2, Milk 3" }
        ]
    }
    function start(type: string) {
        root.press("Add")
        root.press(type)
        tryVerify(() => page.opened.count === 1 && !root.isShown("Document type"))
    }
    function take(step: string) {
        const [hand, ...what] = step.split(" ")
        root.hands[hand](what.join(" "))
    }
    function test_eachItemHasItsOwnNumber(data) {
        for (const type of data.types) {
            root.start(type)
            data.steps.forEach(root.take)
            tryVerify(() => root.lines() === data.lines, type + ": " + root.lines())
            compare(Messages.rowCount(), 0)
            page.opened.close(page.opened.current.key)
        }
    }
    function test_atTheTillOnlyAPickedItemGivesWay() {
        page.visible = false
        const place = createTemporaryObject(till, page.parent) as PosPage
        root.press("Return") // of what nobody has to have in stock
        const bill = place.bills.current
        for (const step of ["scan Meal", "type 2", "scan Meal", "scanOn Tea"])
            root.take(step)
        tryVerify(() => bill.quantity === 4 && bill.lineCount === 2 && !root.isFading())
        root.doubleClick("Tea") // to see what three would cost
        tryVerify(() => root.isAsked("Tea"))
        for (const step of ["type 3", "scanOn Milk", "read " + Translator.isolated(root.codes.Milk) + " was scanned and waits until this is closed", "leave"])
            root.take(step)
        tryVerify(() => bill.quantity === 5 && bill.lineCount === 3)
        place.bills.close(bill.key)
        page.visible = true
    }
    function test_aShelfInAnyOrder() {
        const any = values => values[Math.floor(Math.random() * values.length)], names = ["Tea", "Milk", "Nails", "Cheese"]
        root.start("Inventory count")
        const counted = {}, steps = []
        let open = "", typed = "", isDone = false // with typing
        const take = step => {
            steps.push(step)
            root.take(step)
        }
        const save = () => {
            if (typed !== "")
                counted[open] = (counted[open] ?? 0) + Number(typed)
            typed = ""
        }
        for (let i = 0; i < 40; ++i) {
            const step = open === "" ? "scan" : any(["scan", "scan", "scan twice", "type", "type", "type", "tap", "look", "away", "enter", "unknown"])
            if (step.startsWith("scan")) {
                save()
                open = any(names)
                if (step === "scan twice")
                    take("scanOn " + open)
                take("scan " + open)
                typed = open === "Cheese" ? "0.5" : ""
                isDone = typed !== ""
                if (step === "scan twice" && typed)
                    counted[open] = (counted[open] ?? 0) + 0.5
            } else if (step === "type" && !isDone) {
                const digit = any(["1", "2", "3"])
                take("type " + digit)
                typed += digit
            } else if (step === "tap" || step === "away") {
                take(step)
                isDone = true
            } else if (step === "look") {
                take("places")
                take("leave")
                isDone = true
            } else if (step === "enter" || step === "unknown") {
                save()
                open = ""
                take(step === "enter" ? step : "scanOn 4711")
                tryVerify(() => !root.isShown("Save") && !root.isFading())
            }
        }
        if (open !== "")
            take("enter")
        save()
        const sums = lines => lines.map(([name, quantity]) => name + " " + quantity).sort().join()
        tryVerify(() => sums(DocumentActions.recordOf(page.opened.current).items.map(line => [line.name, line.quantity])) === sums(Object.entries(counted)),
                  steps.join(", ") + ": " + root.lines())
    }
    function message(): string { return Messages.rowCount() > 0 ? Messages.data(Messages.index(Messages.rowCount() - 1, 0), Qt.UserRole + 3) : "" }
    function lines(): string { return DocumentActions.recordOf(page.opened.current).items.map(line => line.name + " " + line.quantity).join(", ") }
}
