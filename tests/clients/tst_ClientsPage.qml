import QtQuick
import Talvoro.Clients
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ClientsPage"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: page; ClientsPage { anchors.fill: parent; focus: true } }
    Component { id: picker; RecordPicker { list: Session.lists.clients; label: "buyer"; onPicked: records => this.records = records } }

    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function save() {
        root.press("Save")
        tryVerify(() => !root.isShown("Save"))
    }

    function test_newClientTakesANameAndOneKey() {
        const field = createTemporaryObject(picker, place)
        root.press("buyer")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Search")
        root.write("منى")
        tryVerify(() => root.isShown("No clients found"))
        keyClick(Qt.Key_Return)
        tryVerify(() => window.activeFocusItem.text === "منى")
        keyClick(Qt.Key_Return)
        tryVerify(() => field.records.length === 1)
        compare(field.text, "منى")
        compare([field.records[0].isCustomer, field.records[0].isSupplier, field.records[0].isActive], [true, true, true])
    }

    function test_contactsAndCategory() {
        createTemporaryObject(page, place)
        root.press("Add")
        root.write("Salem")
        root.press("Add contact")
        verify(root.named("Save").enabled)
        root.press("Email")
        tryVerify(() => !root.named("Save").enabled)
        root.fill("Value", "salem@shop")
        verify(!root.named("Save").enabled)
        root.fill("Value", "salem@shop.ly")
        verify(root.named("Save").enabled)
        root.save()
        const id = Session.lists.clients.ids().find(id => Session.lists.clients.record(id).name === "Salem")
        compare(Session.lists.clients.record(id).contacts.map(contact => [contact.type, contact.value]), [["EMAIL", "salem@shop.ly"]])
    }
}
