import QtQuick
import Talvoro.Clients
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ClientsPage"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: page; ClientsPage { anchors.fill: parent; focus: true } }
    Component { id: newClient; RecordEditor { property int saves: 0; list: Session.lists.clients; onSaved: ++saves; onFailed: message => console.error(message) } }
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
        tryVerify(() => root.isShown("Nothing found for " + Translator.isolated("منى")))
        keyClick(Qt.Key_Return)
        tryVerify(() => window.activeFocusItem.text === "منى")
        keyClick(Qt.Key_Return)
        tryVerify(() => field.records.length === 1)
        compare(field.text, "منى")
        tryVerify(() => !root.isShown("Save"))
        compare([field.records[0].isCustomer, field.records[0].isSupplier, field.records[0].isActive], [true, true, true])
    }

    function test_twentyByKeyboard() {
        createTemporaryObject(page, place)
        const names = ["أحمد سالم", "منى خالد", "علي عمر"]
        for (let i = 0; i < 20; ++i) {
            root.named("Add").forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Return)
            tryVerify(() => root.isShown("Save") && window.activeFocusItem.Accessible.name === "Name")
            root.write(names[i % 3])
            keyClick(Qt.Key_Return)
            tryVerify(() => !root.isShown("Save"))
        }
        const list = Session.lists.clients
        tryVerify(() => list.ids().filter(id => names.includes(list.record(id).name)).length === 20)
    }

    function test_beginsAsAListEachTime() {
        const shown = createTemporaryObject(page, place)
        Session.lists.clients.viewType = "grid"
        shown.visible = false // another section
        shown.visible = true
        compare(shown.view.viewType, "list")
    }
    function test_menuOpensAtThePointer() {
        const shown = createTemporaryObject(page, place)
        mouseClick(shown, 400, 300, Qt.RightButton)
        const first = root.settled(root.named("Add client")).mapToItem(shown, 0, 0)
        fuzzyCompare(first.x, 400, 12)
        fuzzyCompare(first.y, 300, 12)
    }
    function test_categoryInItself() {
        createTemporaryObject(page, place)
        const add = (title, parent) => {
            Forms.open(Session.lists.clientCategories, "", null, parent ? { parent: parent } : {})
            root.fill("Title", title)
            root.save()
            return Session.lists.clientCategories.ids().map(id => Session.lists.clientCategories.record(id)).find(record => record.title === title)
        }
        Session.lists.clientCategories.load()
        tryVerify(() => Session.lists.clientCategories.loaded)
        const shops = add("Shops")
        add("Bakeries", shops)
        add("Farms")
        Forms.open(Session.lists.clientCategories, shops.id)
        root.press("Parent category")
        tryVerify(() => root.isShown("Farms"))
        verify(!root.isShown("Shops / Bakeries"))
        verify(!root.isShown("Shops"))
        root.press("Farms")
        tryVerify(() => !root.isShown("Farms"))
        root.fill("Title", "FARMS")
        root.press("Save")
        tryVerify(() => Messages.rowCount() === 1)
        verify(root.isShown("Save"))
        root.closeMessages()
        root.fill("Title", "Shops")
        root.save()
        root.press("Add")
        root.press("Category")
        tryVerify(() => root.isShown("Farms / Shops / Bakeries"))
        root.press("Farms / Shops / Bakeries")
        tryVerify(() => root.named("Category").text === "Bakeries")
        root.press("Cancel")
        tryVerify(() => !root.isShown("Save"))
    }

    function test_namesComeFirst() {
        const names = ["Alexander Montgomery", "Margaret Whitfield-Jones", "شركة النخيل للمواد الغذائية"]
        for (const name of names) {
            const editor = createTemporaryObject(newClient, place)
            tryVerify(() => editor.ready)
            editor.set("name", name)
            editor.save()
            tryCompare(editor, "saves", 1)
        }
        const shown = createTemporaryObject(page, place)
        root.press(names[1])
        tryCompare(shown, "besideOpen", true)
        for (const width of [900, 1046, 1118, 1600]) {
            window.width = width
            for (const name of names)
                compare(root.cutTexts(root.settled(root.named(name))), [], name + " on a page of " + width)
        }
    }
    function test_contacts() {
        createTemporaryObject(page, place)
        root.press("Add")
        tryVerify(() => window.activeFocusItem.Accessible.name === "Name")
        root.write("Salem")
        root.fill("Phone number", "091 1234567")
        root.named("Add contact").forceActiveFocus(Qt.TabFocusReason) // it may lie out of sight
        keyClick(Qt.Key_Space)
        root.named("Email").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Space)
        verify(root.named("Save").enabled)
        root.fill("Email address", "salem@shop")
        verify(!root.named("Save").enabled)
        root.write(".ly")
        verify(root.named("Save").enabled)
        root.save()
        const clients = Session.lists.clients
        const contacts = () => clients.ids().map(id => clients.record(id)).find(client => client.name === "Salem")?.contacts.map(contact => contact.type + " " + contact.value).join(", ")
        tryVerify(() => contacts() === "PHONE 091 1234567, EMAIL salem@shop.ly") // the list reads it once more
    }
}
