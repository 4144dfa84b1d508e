import QtQuick
import Talvoro.Printing
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Printing"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: stations; PrintStationsPage { anchors.fill: parent; focus: true } }

    function messageComes(text: string) {
        tryVerify(() => Messages.rowCount() === 1)
        const index = Messages.index(0, 0)
        compare(Messages.data(index, Qt.UserRole + 3), text)
        Messages.close(Messages.data(index, Qt.UserRole))
        tryVerify(() => Messages.rowCount() === 0)
    }
    function fill(name: string, text: string) {
        root.named(name).forceActiveFocus(Qt.TabFocusReason)
        root.write(text)
    }

    function choosePrinter(name: string) {
        root.press("Printer")
        root.press(name)
        tryVerify(() => !root.isShown("Till printer")) // the list is closed
    }

    function test_station() {
        const list = Session.lists.printStations
        const before = list.count
        createTemporaryObject(stations, place)
        root.press("Add")
        verify(!root.named("Test").enabled)
        root.fill("Print station name", "Till")
        verify(!root.named("Save").enabled) // it prints nowhere
        root.choosePrinter("Till printer")
        root.press("Test")
        root.messageComes("The print command was sent")
        compare(list.count, before)
        root.fill("Left", "5.5")
        root.press("Save")
        tryVerify(() => list.count === before + 1)
        const stored = list.ids().map(id => list.record(id)).find(station => station.name === "Till")
        compare([stored.name, stored.printer.url, stored.left, stored.top, stored.copies, stored.pageSize, stored.fontFactor, stored.supportedTemplates.length],
                ["Till", "till", 5.5, 0, 1, "roll80", 1, 0])

        tryVerify(() => !root.isShown("Save"))
        root.doubleClick("Till")
        root.press("Cancel")
        tryVerify(() => !root.isShown("Cancel"))
    }
}
