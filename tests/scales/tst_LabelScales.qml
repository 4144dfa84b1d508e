import QtQuick
import QtTest
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Pos
import Talvoro.Scales
import Talvoro.Session
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "LabelScales"

    readonly property OpenDocument bill: Session.lists.documents.till.current

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: scales; LabelScalesPage { anchors.fill: parent; focus: true } }
    Component { id: till; PosPage { anchors.fill: parent; focus: true } }
    RecordEditor { id: editor; list: Session.lists.items; onFailed: message => console.warn(message) }
    SignalSpy { id: saved; target: editor; signalName: "saved" }

    function initTestCase() {
        tryVerify(() => editor.ready)
        editor.set("name", "Tomatoes")
        editor.set("codes", ["42"])
        editor.set("isService", true) // of which there is always enough
        editor.set("salePriceList.0.value", 10)
        editor.save()
        tryCompare(saved, "count", 1)
    }
    function init() { window.width = 1200 }
    function cleanup() {
        tryVerify(() => !root.isShown("Save"))
        root.closeMessages()
    }
    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_A, Qt.ControlModifier)
        root.write(text)
    }
    function addScale(name: string, prefix: string) {
        root.press("Add")
        root.fill("Name", name)
        root.fill("Prefix", prefix)
    }
    function row(name: string, pattern: string): string { return `\u200E\u2068${name}\u2069   \u2068(${pattern})\u2069` }

    function test_aLayoutFromTheFormSellsWeighedGoods() {
        const page = createTemporaryObject(scales, place)
        root.addScale("By weight", "999")
        root.named("999 - cccc - qq.qqq - x")
        root.press("Save")
        tryVerify(() => root.isShown(root.row("By weight", "999-cccc-qq.qqq-x")) && !root.isShown("Save"))

        root.addScale("By price", "998")
        root.fill("Price digits", "5")
        root.named("\u206817 / 12\u2069")
        verify(!root.named("Save").enabled)
        root.fill("Price decimals", "2")
        root.fill("Quantity digits", "0")
        root.named("The pattern is valid")
        root.named("Order").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Down) // the item code
        keyClick(Qt.Key_Down, Qt.ControlModifier)
        keyClick(Qt.Key_Down, Qt.ControlModifier)
        root.named("998 - ppp.pp - cccc - x")
        root.press("Save")
        tryVerify(() => root.isShown(root.row("By price", "998-ppp.pp-cccc-x")) && !root.isShown("Save"))
        page.destroy()

        createTemporaryObject(till, place)
        Keyboard.scan("9990042012505")
        tryCompare(root.bill, "total", 12.5)
        Keyboard.scan("9980250000421")
        tryCompare(root.bill, "total", 37.5)
        root.named("Tomatoes")
        verify(!root.isShown("Nothing found for " + Translator.isolated("9980250000421")))
        keyClick(Qt.Key_F12)
        tryVerify(() => root.bill.total === 0)
    }
    function test_asksBeforeASecondScaleOfTheSameName() {
        createTemporaryObject(scales, place)
        for (let i = 0; i < 2; ++i) {
            root.addScale("Twin", "997")
            root.press("Save")
            if (i === 0)
                tryVerify(() => !root.isShown("Save"))
        }
        root.press("No")
        tryVerify(() => !root.isShown("No"))
        root.fill("Name", "twin")
        root.press("Save")
        tryVerify(() => !root.isShown("Save"))
        compare(Session.lists.labelScales.ids().filter(id => Session.lists.labelScales.record(id).prefix === "997").length, 2)
    }
    function test_aPartIsDraggedToItsPlace() {
        createTemporaryObject(scales, place)
        root.press("Add")
        const part = root.settled(root.named("Quantity"))
        mouseDrag(part, 100, 10, 0, -120)
        root.named("qq.qqq - 999 - cccc - x")
        keyClick(Qt.Key_Escape)
        root.press("Yes")
    }
}
