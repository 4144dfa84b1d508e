import QtQuick
import QtQuick.Templates as T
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
    function addRecipient(address: string) {
        (root.window.activeFocusItem as T.TextField).insert(0, address)
        keyClick(Qt.Key_Return)
    }

    function test_report() {
        createTemporaryObject(page, place)
        root.press("Add")
        verify(!root.named("Save").enabled)
        root.fill("Report title", "For the owner")
        root.press("Select reports")
        root.press("Net profits")
        root.press("Item profits")
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("Bill profits"))
        root.named("Add recipients").forceActiveFocus(Qt.TabFocusReason)
        root.addRecipient("me@my-shop.com")
        verify(!root.isShown("Invalid email address"))
        root.addRecipient("me@my-shop.com") // drops the double
        root.addRecipient("nowhere")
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
        root.press("Save")
        tryVerify(() => !root.isShown("Save") && root.isShown("At shift end"))
    }

    function test_documentByMail() {
        const shown = createTemporaryObject(preview, place)
        shown.open()
        root.press("Send")
        root.press("WhatsApp") // not yet
        tryVerify(() => {
            if (root.isShown("WhatsApp") && !root.isFading())
                root.press("Email") // while the choice still opens, it takes no click
            return root.isShown("Message body") && !root.isShown("WhatsApp")
        })
        root.press("salma@example.com")
        keyClick(Qt.Key_Return)
        const text = () => Messages.rowCount() > 0 ? Messages.data(Messages.index(0, 0), Qt.UserRole + 3) : ""
        tryVerify(() => text().includes("not set up"))
        root.closeMessages()
        shown.close()
    }
}
