import QtQuick
import Talvoro.Cash
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ExpensesPage"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: page; ExpensesPage { anchors.fill: parent; focus: true } }

    function enterAmount() {
        root.press("Enter the amount")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Value")
        verify(!root.isShown("Client")) // his account would have it, too
        root.write("12.5")
        root.press("Confirm")
        root.press("Continue") // the drawer is empty
        tryVerify(() => root.isShown(qsTrId("confirm permanently?")))
        root.press("Confirm")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Save", "all that is needed is said")
        tryVerify(() => (root.named("Amount (payment out)") as RecordPicker).text.includes("12.5"))
        tryVerify(() => !root.isShown("Confirm")) // the voucher's dialog takes the clicks until it has gone
    }
    function test_noPaymentIsLeftBehind() {
        const expenses = Session.lists.expenses
        const documents = Session.lists.documents
        createTemporaryObject(page, place)
        const gone = []
        const note = ids => gone.push(...ids)
        documents.edited.connect(note)

        Forms.open(expenses, "", () => {}, { title: "Water" })
        root.enterAmount()
        root.press("Cancel")
        root.named("The payment belongs to no expense now. Delete it?")
        root.press("Yes")
        tryVerify(() => gone.length === 1)

        const saved = []
        Forms.open(expenses, "", record => saved.push(record), { title: "Water" })
        root.enterAmount()
        root.press("Save")
        tryVerify(() => saved.length === 1)
        tryVerify(() => !root.isShown("Save"))
        expenses.remove([saved[0].id])
        root.named("Would you like to delete the voucher associated with the expense?")
        root.press("Yes")
        tryVerify(() => gone.length === 2)
        compare(gone[1], saved[0].voucher)
        documents.edited.disconnect(note)
    }
    function correctAmount(value: string) {
        root.press("Correct the amount")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Value" && (window.activeFocusItem as TextField).selectedText === "12.5")
        root.write(value)
        root.press("Confirm")
        root.press("Continue")
        root.named("Do you want to confirm it permanently?")
        root.press("Confirm")
        tryVerify(() => (root.named("Amount (payment out)") as RecordPicker).text.includes(Translator.isolated(value)))
        tryVerify(() => !root.isShown("Confirm"))
    }
    function test_aPaymentFromElsewhereStays() {
        const expenses = Session.lists.expenses
        createTemporaryObject(page, place)
        const made = []
        const note = ids => made.push(...ids)
        Session.lists.documents.added.connect(note)
        Forms.open(expenses, "", () => {}, { title: "Glue" })
        root.enterAmount()
        root.press("Cancel")
        root.named("The payment belongs to no expense now. Delete it?")
        root.press("No")
        tryVerify(() => !root.isShown("Save"))
        Session.lists.documents.added.disconnect(note)

        Forms.open(expenses, "", () => {}, { title: "Glue", voucher: made[0] })
        root.correctAmount("8")
        root.press("Cancel")
        tryVerify(() => !root.isShown("Save"))
        wait(200) // for a question
        verify(!root.isShown("The payment belongs to no expense now. Delete it?"))
    }
    function test_amountIsCorrected() {
        const expenses = Session.lists.expenses
        createTemporaryObject(page, place)
        const saved = []
        Forms.open(expenses, "", record => saved.push(record), { title: "Paint" })
        root.enterAmount()
        root.press("Save")
        tryVerify(() => saved.length === 1 && !root.isShown("Save"))
        Forms.open(expenses, saved[0].id, null)
        root.correctAmount("7")
        root.press("Cancel") // the payment has changed all the same
        tryVerify(() => !root.isShown("Save"))
        tryVerify(() => expenses.record(saved[0].id).voucher !== saved[0].voucher)
        verify(!root.isShown("The payment belongs to no expense now. Delete it?"))
    }
    function test_expensesByCategory() {
        const expenses = Session.lists.expenses
        createTemporaryObject(page, place)
        const saved = []
        const save = (list, values) => {
            Forms.open(list, "", record => saved.push(record), values)
            root.press("Save")
            tryVerify(() => !root.isShown("Save"))
            return saved[saved.length - 1]
        }
        root.press("Add")
        root.named("Title").forceActiveFocus(Qt.TabFocusReason)
        root.write("rent")
        verify(!root.named("Save").enabled) // without a voucher
        root.press("Cancel")
        tryVerify(() => !root.isShown("Cancel"))

        const car = save(Session.lists.expenseCategories, { title: "Car" })
        const fuel = save(Session.lists.expenseCategories, { title: "Fuel", parent: car })
        const pay = values => {
            Forms.open(expenses, "", record => saved.push(record), values)
            root.enterAmount()
            root.press("Save")
            tryVerify(() => !root.isShown("Save"))
        }
        pay({ title: "Diesel", category: fuel, tags: ["truck"] })
        pay({ title: "Rent" })
        compare(saved[3].by.username, "admin")

        root.press("Car / Fuel")
        tryVerify(() => expenses.categories.length === 1 && !root.rowNamed("Rent") && root.rowNamed("Diesel"))
        root.press("Unclassified")
        tryVerify(() => root.rowNamed("Rent") && !root.rowNamed("Diesel"))
        root.press("All")
        root.named("Search").forceActiveFocus(Qt.TabFocusReason)
        root.write("for the truck") // the tag lies in it
        tryVerify(() => !root.rowNamed("Rent") && root.rowNamed("Diesel"))
    }
    function rowNamed(title: string): Item { return root.startingWith(window.contentItem, Translator.isolated(title) + " - ") }
    function startingWith(item: Item, text: string): Item {
        if (!item.visible)
            return null
        for (let i = item.children.length; i-- > 0;) {
            const found = root.startingWith(item.children[i], text)
            if (found)
                return found
        }
        return String(item.Accessible.name).startsWith(text) ? item : null
    }
}
