import QtQuick
import Talvoro.Lists
import Talvoro.Scales
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "SmartScales"

    readonly property RecordList list: Session.lists.smartScales

    SmartScalesPage { anchors.fill: parent; focus: true }
    RecordEditor { id: settings; list: Session.lists.settings; onFailed: message => console.warn(message) }

    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_A, Qt.ControlModifier)
        root.write(text)
    }
    function save() {
        root.press("Save")
        tryVerify(() => !root.isShown("Save"))
    }

    function test_triesAScaleBeforeItIsSaved() {
        root.press("Add")
        root.press("Scan for a Bluetooth scale")
        root.press("Counter scale")
        tryVerify(() => (root.named("Name") as TextField).text === "Counter scale" && !root.isShown("Smart discovery"))
        compare((root.named("Notify UUID (service)") as TextField).text, "0000ffe1-0000-1000-8000-00805f9b34fb")
        root.fill("Notify UUID (service)", "FFE1") // as the scale's manual has it
        root.press("Test connection")
        root.named("1.250")
        root.press("Close")
        tryVerify(() => !root.isShown("Close"))

        root.press("Serial")
        root.fill("Port name", "c") // in the name of the one that there is
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        compare((root.named("Port name") as TextField).text, "COM3")
        root.fill("Port name", "2.5")
        root.press("Test connection")
        root.named("Test connection - \u2068Serial (\u20682.5\u2069)\u2069")
        root.named("2.500")
        root.press("Close")
        tryVerify(() => !root.isShown("Close"))
        keyClick(Qt.Key_Escape)
        root.press("Yes") // it is not saved
        tryVerify(() => !root.isShown("Save"))
    }
    function test_triesWhatIsTypedForTheTillsOwnScale() {
        root.press("Add")
        root.fill("Name", "Till")
        root.press("Serial")
        root.fill("Port name", "1.5")
        root.save()
        const id = Array.from(root.list.ids()).find(id => root.list.record(id).name === "Till")
        settings.set("defaultSmartScale", id)
        settings.save()
        tryCompare(TillScale, "weight", 1.5)

        root.doubleClick("Till")
        root.fill("Baud rate", "115200")
        root.press("Test connection")
        root.named("NaN")
        root.press("Close")
        tryCompare(TillScale, "weight", 1.5)
        keyClick(Qt.Key_Escape)
        root.press("Yes") // it is not saved
        tryVerify(() => !root.isShown("Save"))
    }
    function test_keepsWhatItsKindNeedsAndLeavesTheSettings() {
        root.press("Add")
        root.fill("Name", "Back room")
        root.fill("MAC address or identifier", "AA:BB")
        root.press("Serial")
        compare((root.named("Baud rate") as TextField).text, "9600")
        root.fill("Port name", "COM7")
        root.press("Bluetooth")
        compare((root.named("MAC address or identifier") as TextField).text, "AA:BB")
        root.press("Serial")
        root.save()

        const id = Array.from(root.list.ids()).find(id => root.list.record(id).name === "Back room")
        let scale = root.list.record(id)
        compare([scale.type, scale.port, scale.baudRate, scale.address, scale.scaleId], ["serial", "COM7", 9600, null, null])

        settings.set("defaultSmartScale", id)
        settings.save()
        tryCompare(Session.settings, "defaultSmartScale", id)

        root.doubleClick("Back room")
        root.press("Smart scale server")
        root.fill("IP address or URL", "10.0.0.7")
        root.fill("Scale number", "")
        root.save()
        scale = root.list.record(id)
        compare([scale.type, scale.url, scale.scaleId, scale.port], ["server", "10.0.0.7", -1, null])

        root.press("Back room")
        root.press("Delete")
        root.press("Yes")
        tryVerify(() => !root.isShown("Back room"))
        tryVerify(() => !Session.settings.defaultSmartScale)
    }
}
