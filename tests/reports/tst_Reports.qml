import QtQuick
import Talvoro.Reports
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Reports"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: pageComponent; ReportsPage { anchors.fill: parent } }

    function leavePreview() {
        root.named("Print")
        root.press("Close")
        tryVerify(() => !root.isShown("Print"))
        compare(Messages.rowCount(), 0)
    }

    function test_find() {
        createTemporaryObject(pageComponent, place)
        for (const group of ["Sales profits", "Quantities", "Financial reports", "Document reports", "Expense reports"])
            root.named(group)
        root.write("EXPENSES")
        tryVerify(() => !root.isShown("Quantities"))
        root.named("Expenses by category")
        keyClick(Qt.Key_Return)
        const first = window.activeFocusItem
        verify(first instanceof ListRow && first.Accessible.name.toUpperCase().includes("EXPENSES"), first.Accessible.name)
        keyClick(Qt.Key_Down)
        verify(!first.activeFocus)
        keyClick(Qt.Key_Up)
        keyClick(Qt.Key_Return)
        tryVerify(() => root.isShown("Show the report"))
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Show the report")) // it was opened once
        keyClick(Qt.Key_Up)
        root.write("xyz")
        root.named("Nothing found for " + Translator.isolated("xyz"))
    }
    /// What was chosen is there again until a report has been made of it.
    function test_ask() {
        createTemporaryObject(pageComponent, place)
        root.press("Documents by type")
        verify(!root.named("Items").enabled)
        root.press("Document types")
        root.press("Purchase bill")
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Purchase bill"))
        root.press("Show the report")
        tryVerify(() => !Reports.form("documentsReport").values.types)
        root.leavePreview()
    }
    /// "Traded quantities" keeps what it was asked for.
    function test_nothingHiddenNarrowsAReport() {
        const chosen = { items: ["0123456789abcdef01234567"], users: ["0123456789abcdef01234567"] }
        Reports.showChosen("tradedQuantitiesReport", chosen)
        root.leavePreview()
        for (const [kind, values] of [["itemsProfit", chosen], ["netProfit", { users: chosen.users }], ["expensesReport", { users: chosen.users }]])
            compare(Reports.form(kind).values, values, kind)
    }
    function test_shift() {
        Forms.show("Reports/ShiftReports", { shiftEnd: new Date().toISOString() })
        root.press("Financial report summary")
        root.leavePreview()
    }
}
