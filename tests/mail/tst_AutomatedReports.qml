import QtQuick
import Talvoro.Lists
import Talvoro.Mail
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "AutomatedReports"

    readonly property RecordList list: Session.lists.automatedReports

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: page; AutomatedReportsPage { anchors.fill: parent; focus: true } }
    Component { id: preview; DocumentPreview { document: ({ type: "Sale", items: [], client: { name: "Salma", contacts: [{ type: "PHONE", value: "091" }, { type: "EMAIL", value: "salma@example.com" }] } }) } }

    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function type(text: string) { Array.from(text).forEach(letter => keyClick(letter)) }

    function test_report() {
        createTemporaryObject(page, place)
        root.press("Add")
        verify(!root.named("Save").enabled)
        root.fill("Report title", "For the owner")
        root.press("Select reports")
        root.press("Net profit")
        root.press("Item profits")
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Invoice profits"))
        root.press("Add recipients")
        root.type("me@my-shop.com")
        keyClick(Qt.Key_Return)
        verify(!root.isShown("Invalid email address"))
        root.type("me@my-shop.com")
        keyClick(Qt.Key_Return) // drops the double
        root.type("nowhere")
        keyClick(Qt.Key_Return)
        tryVerify(() => root.isShown("Invalid email address"))
        keyClick(Qt.Key_Backspace)
        tryVerify(() => !root.isShown("Invalid email address"))
        root.press("Save")
        tryVerify(() => root.list.count === 1 && !root.isShown("Save"))
        const saved = root.list.record(root.list.ids()[0])
        compare([saved.title, saved.type, saved.isActive, saved.reports.join(), saved.recipients.map(to => to.type + " " + to.value).join()],
                ["For the owner", "scheduled", true, "netProfit,itemsProfit", "email me@my-shop.com"])

        root.doubleClick("For the owner")
        root.press("Shift-based reports")
        tryVerify(() => !root.isShown("Schedule time"))
        root.press("Cancel")
        root.press("No") // closes nothing that was changed
        root.press("Save")
        tryVerify(() => !root.isShown("Save") && root.isShown("At shift end"))
    }

    function test_documentByMail() {
        const shown = createTemporaryObject(preview, place)
        shown.open()
        root.press("Send")
        root.press("WhatsApp") // not yet
        root.press("Email")
        tryVerify(() => root.isShown("Email body") && !root.isShown("WhatsApp"))
        root.press("salma@example.com")
        keyClick(Qt.Key_Return)
        const text = () => Messages.rowCount() > 0 ? Messages.data(Messages.index(0, 0), Qt.UserRole + 3) : ""
        tryVerify(() => text().includes("not set up"))
        root.closeMessages()
        shown.close()
    }
}
