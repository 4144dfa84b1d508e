import QtQuick
import Talvoro.Cash
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ShiftsPage"

    FocusScope { id: place; anchors.fill: parent; focus: true }
    Component { id: page; ShiftsPage { anchors.fill: parent; focus: true } }
    Component { id: figures; ShiftFigures { width: 600; part: ({ balance: 12.345, accounts: [], incoming: [], outgoing: [], moved: [] }) } }
    Component { id: field; RecordPicker { list: Session.lists.shifts; label: "when"; onPicked: records => this.records = records } }

    function close(notes: string) {
        root.press("Close the shift")
        root.named("Notes").forceActiveFocus(Qt.TabFocusReason)
        root.write(notes)
        keyClick(Qt.Key_Return)
        tryVerify(() => root.isShown("Do you want to transfer money?"))
        root.press("No")
        tryVerify(() => !root.isShown("No"))
    }

    function test_noFigureIsRounded() {
        createTemporaryObject(figures, place)
        root.named("Total: " + Translator.isolated("12.345"))
    }
    function test_closeNoteAndDelete() {
        const shifts = Session.lists.shifts
        createTemporaryObject(page, place)
        tryVerify(() => root.isShown("All users"))
        root.close("two coins short")
        root.close("")
        compare(shifts.count, 2)
        const first = shifts.record(shifts.ids()[0])
        compare([first.number, first.notes], [1, "two coins short"])

        const row = "Shift: 1      " + Translator.isolated("two coins short")
        root.press(row)
        verify(!root.named("Close the shift").enabled) // which would mean the open one
        root.doubleClick(row)
        root.named("Notes").forceActiveFocus(Qt.TabFocusReason)
        const area = window.activeFocusItem as TextEdit // of several lines
        area.clear()
        area.insert(0, "found them")
        root.press("Save")
        tryVerify(() => root.isShown("Shift: 1      " + Translator.isolated("found them")))
        compare(shifts.selection.ids, [first.id])

        shifts.where = { endDate: { from: new Date(Date.now() + 60000), to: null } }
        tryVerify(() => root.isShown("Nothing fits the filters. Change them to see more."))
        shifts.where = { endDate: { from: null, to: null } }
        tryVerify(() => root.isShown("Shift: 2"))

        const picker = createTemporaryObject(field, place)
        picker.clicked()
        tryVerify(() => !root.isFading())
        picker.picked([shifts.record(first.id)])
        const time = picker.text
        verify(time.includes(new Date().getFullYear()), time)
        keyClick(Qt.Key_Escape)
        picker.destroy()

        shifts.selection.ids = [first.id]
        shifts.planRemoval([first.id])
        root.named("Are you sure you want to delete " + Translator.isolated("the shift of " + Translator.isolated(time)) + "?")
        root.press("Yes")
        tryVerify(() => root.named("Close the shift").enabled)
        compare(shifts.count, 1)
    }
}
