import QtQuick
import QtTest
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Dialogs"

    Button { id: opener; text: "opener" }
    DialogFrame {
        id: form

        title: "form"

        Section { id: first; title: "name"; TextField { id: nameField; focus: true } }
        Section { id: second; title: "order"; TextField {} }
        Section { title: "notes"; wide: true; TextArea { minimumLines: 30 } }
        Section { title: "last"; TextField { id: lastField } }
        Section { title: "list"; ComboField { id: list; model: ["a", "b"] } }
    }
    DialogFrame { id: small; title: "one field"; Section { title: "name"; TextField {} } }
    DialogFrame {
        id: upper

        title: "above"

        Section { title: "choice"; ComboField { id: many; model: Array.from({ length: 100 }, (_, number) => "choice " + number) } }
        Section { title: "text"; wide: true; TextArea { id: text; minimumLines: 40 } }
    }
    Component { id: listPage; Page { title: "list"; actions: Item { width: 100; height: Theme.toolbarHeight } } }
    SignalSpy { id: accepted; target: form; signalName: "accepted" }

    function cleanup() {
        form.close()
        tryVerify(() => !form.visible)
        Theme.appScale = 1
        accepted.clear()
        root.closeMessages()
    }
    function settlesAt(place: var) {
        for (const [side, value] of Object.entries(place))
            tryCompare(form, side, value)
    }
    function test_formByKeyboard() {
        opener.forceActiveFocus()
        form.open()
        tryVerify(() => form.opened)
        verify(nameField.activeFocus)
        compare(nameField.Accessible.name, "name")
        keyClick(Qt.Key_Return)
        compare(accepted.count, 1)
        verify(form.opened) // until it is saved
        form.acceptEnabled = false
        keyClick(Qt.Key_Return)
        compare(accepted.count, 1)
        form.acceptEnabled = true
        for (let i = 0; i < 3; ++i)
            keyClick(Qt.Key_Tab)
        verify(lastField.activeFocus)
        const place = lastField.mapToItem(form.contentItem, 0, lastField.height)
        verify(place.y < form.height - 72, "the field with the focus is in view")
        keyClick(Qt.Key_Tab)
        keyClick(Qt.Key_Space)
        tryVerify(() => list.popup.opened)
        keyClick(Qt.Key_Escape) // closes the list only
        tryVerify(() => !list.popup.visible)
        verify(form.opened && list.activeFocus)
        keyClick(Qt.Key_Escape)
        tryVerify(() => !form.visible)
        verify(opener.activeFocus)
    }
    function test_formLeavesTheEdgesFreeAndSetsSectionsInPairs() {
        Theme.appScale = 1.25 // a window 800 wide
        form.open()
        tryVerify(() => form.opened)
        root.settlesAt({ x: 20, y: 20, width: 768, height: 528 })
        verify(second.y > first.y)
        form.close()
        tryVerify(() => !form.visible)
        Theme.appScale = 0.5 // the same window has room for twice as much
        form.open()
        root.settlesAt({ x: 208, width: 1168 })
        tryCompare(second, "y", first.y)
    }
    function test_formIsAsLargeAsItsFieldsNeed() {
        small.open()
        tryVerify(() => small.opened)
        compare([small.width, small.height], [608, 64 + 1 + 24 + 101 + 1 + 73])
        small.close()
        tryVerify(() => !small.visible)
    }
    function areaOf(item: Item): Flickable {
        while (!(item instanceof Flickable && item.interactive))
            item = item.parent
        return item as Flickable
    }
    /// Of all areas above each other, the wheel moves the one under the pointer alone.
    function test_wheelScrollsWhatIsUnderThePointer() {
        form.open()
        upper.open()
        tryVerify(() => upper.opened)
        many.popup.open()
        tryVerify(() => many.popup.opened)
        const areas = [root.areaOf(lastField), root.areaOf(text), many.popup.contentItem]
        const turn = area => mouseWheel(area, area.width / 2, area.height / 2, 0, -120)
        areas[0].contentY = areas[1].contentY = 0 // else they show what had the focus
        const moved = () => areas.map(area => area.contentY > area.originY)
        turn(areas[2])
        tryVerify(() => moved()[2])
        compare(moved(), [false, false, true])
        many.popup.close()
        tryVerify(() => !many.popup.visible)
        turn(areas[1])
        tryVerify(() => moved()[1])
        compare(moved().slice(0, 2), [false, true])
        mouseWheel(upper.contentItem.parent, -20, 20, 0, -120) // on the veil
        wait(100)
        verify(!moved()[0])
        upper.close()
        tryVerify(() => !upper.visible)
        turn(areas[0])
        tryVerify(() => moved()[0])
    }
    function test_question_data() {
        return [{ tag: "Enter", key: Qt.Key_Return, yes: 1 }, { tag: "Escape", key: Qt.Key_Escape, yes: 0 },
                { tag: "other button", key: Qt.Key_Tab, yes: 0 }]
    }
    function test_question(row) {
        let yes = 0
        Messages.ask("Delete Tea?", "trash", () => ++yes)
        const button = root.named("yes")
        tryVerify(() => button.visualFocus)
        keyClick(row.key)
        if (row.key === Qt.Key_Tab)
            keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("yes"))
        compare(yes, row.yes)
    }
    function test_questionWithSeveralAnswers_data() {
        return [{ tag: "Enter", key: Qt.Key_Return, answer: 0 }, { tag: "Escape", key: Qt.Key_Escape, answer: 0 }, { tag: "another", press: "down", answer: 2 }]
    }
    function test_questionWithSeveralAnswers(row) {
        let given = null
        Messages.choose({ text: "round?", answers: [{ text: "keep", harmless: true }, "up", "down"] }, answer => given = answer)
        const harmless = root.named("keep")
        tryVerify(() => harmless.activeFocus)
        if (row.press)
            root.press(row.press)
        else
            keyClick(row.key)
        tryVerify(() => !root.isShown("round?"))
        compare(given, row.answer)
    }
    function test_questionWithSomethingToFillIn() {
        let note = null
        Messages.ask({ text: "close the shift?", content: "Ui/TextField", properties: { label: "notes", focus: true } }, text => note = text)
        const field = root.named("notes")
        tryVerify(() => field.activeFocus)
        root.write("all well")
        keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("close the shift?"))
        compare(note, "all well")
    }
    function test_messagesTakeTheLowestFreePlace() {
        for (const text of ["one", "two", "three"])
            Messages.showInfoFlash(text)
        const topOf = text => root.named(text).mapToItem(null, 0, 0).y
        compare([topOf("one"), topOf("two"), topOf("three")], [4, 60, 116])
        Messages.close(Messages.data(Messages.index(0, 0), Qt.UserRole))
        tryVerify(() => !root.isShown("one"))
        Messages.showInfoFlash("four")
        compare(topOf("four"), 4)
        for (let left = 2; left >= 0; --left) {
            root.press("close")
            compare(Messages.rowCount(), left)
        }
    }
    function test_messagesLeaveAPageItsActions() {
        const page = listPage.createObject(opener.parent, { width: 900, height: 600 }) as Page
        const topOf = text => root.named(text).mapToItem(null, 0, 0).y
        Messages.showInfoFlash("beside them")
        compare(topOf("beside them"), 4)
        page.actions[0].width = page.width - 200
        tryVerify(() => topOf("beside them") > page.height - Theme.messageStep - 1)
        page.destroy()
        tryVerify(() => topOf("beside them") === 4)
    }
    function test_errorOpensTheWholeMessageAboveAForm() {
        form.open()
        tryVerify(() => form.opened)
        Messages.showErrorToast("not saved", "disk full")
        root.press("not saved")
        root.named("disk full")
        root.press("copy")
        root.press("copied")
        compare(Messages.rowCount(), 2)
        keyClick(Qt.Key_Escape)
        tryVerify(() => !root.isShown("disk full"))
        verify(form.opened)
        root.closeMessages()
    }
    function test_messageLeavesByItselfAndItsFooterActs() {
        let printed = 0
        Messages.showSuccessToast("saved", { text: "print", icon: "printer", action: () => ++printed })
        root.press("print")
        compare(printed, 1)
        const duration = Messages.duration
        Messages.duration = 300
        Messages.showInfoFlash("brief")
        Messages.duration = duration
        tryVerify(() => Messages.rowCount() === 1)
        verify(root.isShown("print"))
    }
}
