import QtQuick
import Talvoro.Alerts
import Talvoro.App
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Pos
import Talvoro.Session
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Shortages"

    readonly property RecordList shortages: Session.lists.shortages
    readonly property OpenDocuments bills: Session.lists.documents.till

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: pageComponent; ShortagesPage { anchors.fill: parent; focus: true } }
    Component { id: sessionComponent; SessionPage { anchors.fill: parent; focus: true } }
    Component { id: tillComponent; PosPage { anchors.fill: parent; focus: true } }
    RecordEditor { id: editor; property int saves: 0; list: Session.lists.items; onSaved: ++saves; onFailed: message => console.warn(message) }

    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }
    function addItem(values: var) {
        tryVerify(() => editor.ready)
        editor.start()
        for (const key in values)
            editor.set(key, values[key])
        const before = editor.saves
        editor.save()
        tryCompare(editor, "saves", before + 1)
    }
    function cleanup() { root.closeMessages() }

    function test_aBillOnHoldStaysInSight() {
        createTemporaryObject(tillComponent, place)
        root.addItem({ name: "Coffee", codes: ["6001000000031"], isService: true, "salePriceList.0.value": 10 })
        for (let bill = 1; bill <= 2; ++bill) {
            if (bill === 2)
                root.press("New sale")
            Keyboard.scan("6001000000031")
            tryVerify(() => root.bills.current.quantity === 1)
        }
        keyClick(Qt.Key_F12)
        const note = root.named("On hold").contentItem.children[0]
        root.addItem({ name: "Rice", isService: false, minimumStock: 5 })
        const question = root.named("Low stock")
        tryVerify(() => note.mapToItem(null, 0, note.height).y <= question.mapToItem(null, 0, 0).y)
        root.press("Later")
        root.bills.close(root.bills.current.key)
    }
    function test_aMenuMovesNothingBelowItself() {
        createTemporaryObject(tillComponent, place)
        root.addItem({ name: "Rusk", codes: ["6001000000024"], isService: true })
        Keyboard.scan("6001000000024")
        tryVerify(() => root.bills.current.quantity === 1)
        root.addItem({ name: "Flour", isService: false, minimumStock: 5 })
        root.named("Later")
        const room = Theme.questionHeight
        root.press("Show menu")
        tryVerify(() => Theme.pageCovered)
        compare(Theme.questionHeight, room)
        keyClick(Qt.Key_Escape)
        root.press("Later")
        root.bills.close(root.bills.current.key)
    }
    function test_page() {
        createTemporaryObject(pageComponent, place)
        root.press("Add")
        root.fill("Title", "Milk")
        root.press("Save")
        tryCompare(root.shortages, "count", 1)
        tryVerify(() => !root.isShown("Save"))

        root.press("Add")
        root.fill("Title", "Milk")
        root.press("Save") // says the same
        root.press("No")
        tryVerify(() => !root.isShown("No"))
        root.named("Description").forceActiveFocus(Qt.TabFocusReason)
        keyClick("2")
        root.press("Save")
        tryCompare(root.shortages, "count", 2)
        tryVerify(() => !root.isShown("Save"))

        verify(!root.named("Print preview").enabled)
        root.press("Milk")
        root.press("Print preview")
        root.named("Shortages list")
        root.press("Close")
        tryVerify(() => !root.isShown("Shortages list"))
        compare(Messages.rowCount(), 0)
    }
    function test_questionEndsWithTheUser() {
        createTemporaryObject(sessionComponent, place)
        Navigation.open("shortages")
        for (let times = 0; times < 2; ++times) {
            root.press("Add")
            root.fill("Title", "Rice")
            root.press("Save")
            tryVerify(() => times === 0 ? root.isShown("Rice") && !root.isShown("Save") : root.isShown("No"))
        }
        Session.signOut()
        root.named("Username")
        wait(100) // for whoever still waits for the answer
        Session.signIn("admin", "secret")
        tryCompare(Session, "state", Session.SignedIn)
        compare(Messages.rowCount(), 0)
    }
    function test_questionLeavesTheTillAlone() {
        createTemporaryObject(tillComponent, place)
        Messages.duration = 600000 // else it folds on a slow machine
        root.addItem({ name: "Tea", codes: ["6001000000017"], isService: true })
        root.addItem({ name: "Sugar", isService: false, minimumStock: 5 })
        root.named("Add to shortages")
        Keyboard.scan("6001000000017")
        tryVerify(() => root.bills.current.quantity === 1)
        verify(root.isShown("Add to shortages")) // the Enter was no answer
        root.press("Add to shortages")
        tryVerify(() => Messages.rowCount() === 1)
        tryVerify(() => !root.isShown("Later") && Theme.questionHeight === 0)
        Keyboard.scan("6001000000017") // the keys are still the till's
        tryVerify(() => root.bills.current.quantity === 2)

        Messages.duration = 50
        root.addItem({ name: "Salt", isService: false, minimumStock: 5 })
        tryVerify(() => root.shortages.asked === 1 && !root.isShown("Later")) // it has put itself aside
        Messages.duration = 600000
        const page = createTemporaryObject(pageComponent, place)
        root.press("Later")
        compare(root.shortages.asked, 0)
        page.destroy()
        tryVerify(() => !root.isShown("Low stock"))
        Messages.duration = 5000
    }
}
