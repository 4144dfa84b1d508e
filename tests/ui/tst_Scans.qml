import QtQuick
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

/// A page and its dialogs that know nothing of scanners.
UiTestCase {
    id: root

    name: "Scans"

    property int presses: 0
    property var answers: []
    property var codes: []
    property var wholes: [] ///< with what came just before

    readonly property string code: "6281000000017"

    FocusScope {
        id: page

        anchors.fill: parent
        focus: true
        Keys.onReturnPressed: ++root.presses // as a page that Enter saves

        NumberField { id: amount; number: 5; decimals: 2 }
        TextField { id: name; y: 60 }
        TextArea { id: notes; y: 120; text: "two\nlines" }
        Button { id: button; y: 240; text: "pay"; onClicked: ++root.presses }
        NumberField { id: exact; y: 420; number: 12.34567; decimals: 3; onNumberEdited: edited => number = edited }
        ComboField { id: choice; y: 480; model: ["58 mm", "6 mm"] }
        TextField { id: itsCode; readonly property bool takesCodes: true; y: 300 }
        Button { id: risky; y: 360; text: "delete"; onClicked: Messages.ask("Delete Tea?", "trash", () => ++root.presses) }
        Shortcut { sequence: "F12"; onActivated: ++root.presses }
        Item { id: items; visible: false; width: 1; height: 1 }
    }
    ScanTarget { view: items; onScanned: (code, whole) => { root.codes.push(code); root.wholes.push(whole) } }

    function message(): string { return Messages.rowCount() > 0 ? Messages.data(Messages.index(Messages.rowCount() - 1, 0), Qt.UserRole + 3) : "" }
    function init() {
        root.closeMessages()
        root.presses = 0
        root.codes = []
        items.visible = false
        name.text = "tea"
        amount.text = "5"
    }
    function cleanupTestCase() { root.closeMessages() }

    function test_aScanDoesNothing_data() {
        const typings = [
            { tag: "with Enter", text: root.code + "\n", gap: 10 },
            { tag: "short", text: "4001\n", gap: 10 },
            { tag: "by a slow radio", text: root.code + "\n", gap: 50 },
            { tag: "while the program is busy", text: root.code + "\n", gap: 20, stall: 80 },
            { tag: "of three digits", text: "222\n", gap: 50 },
            { tag: "with Tab", text: root.code + "\t", gap: 10 },
            { tag: "with two Enters", text: root.code + "\n\n", gap: 10 }
        ]
        const cases = []
        for (const place of ["amount", "name", "notes", "button"])
            typings.forEach(typing => cases.push(Object.assign({}, typing, { place: place, tag: place + " " + typing.tag })))
        return cases
    }
    function test_aScanDoesNothing(data) {
        const field = { amount: amount, name: name, notes: notes, button: button }[data.place]
        field.forceActiveFocus(Qt.TabFocusReason)
        const focus = window.activeFocusItem, text = field.text
        Keyboard.type(data.text, data.gap, data.stall ?? 0)
        tryVerify(() => root.message().includes("was scanned"))
        compare(field.text, text)
        compare(window.activeFocusItem, focus)
        compare(root.presses, 0)
        Keyboard.type("\n", 2000) // somebody's own
        compare(root.presses, data.place === "notes" ? 0 : 1)
    }
    function test_aScanLeavesNothingBehind() {
        for (const field of [name, exact, notes]) {
            field.forceActiveFocus(Qt.TabFocusReason)
            const input = window.activeFocusItem, text = field.text
            Keyboard.type("1", 1000)
            const typed = field.text
            input.select(0, 1)
            Keyboard.rest(1000)
            Keyboard.scan(root.code)
            compare(field.text, typed)
            compare(input.selectedText, typed[0])
            keyClick(Qt.Key_Z, Qt.ControlModifier)
            compare(field.text, text)
        }
        compare(exact.number, 12.34567)
        choice.forceActiveFocus(Qt.TabFocusReason)
        Keyboard.scan(root.code)
        compare(choice.currentIndex, 0)
    }
    function test_aScanThatStallsStaysWhole() { // a slow radio's
        items.visible = true
        for (const place of [amount, button])
            for (const digits of [1, 3, 12]) {
                place.forceActiveFocus(Qt.TabFocusReason)
                Keyboard.type(root.code.slice(0, digits), 10)
                Keyboard.rest(190)
                Keyboard.type(root.code.slice(digits) + "\n", 10)
                compare(root.codes.pop(), digits > 2 ? root.code : root.code.slice(digits))
                compare(root.wholes.pop(), root.code)
                compare(amount.text, digits > 2 || place === button ? "5" : "6") // somebody may have typed that
                amount.text = "5"
            }
        compare(root.presses, 0)
    }
    function test_noShortcutWorksAmidACode() { // it would pay without the item
        items.visible = true
        for (const place of [amount, button]) {
            place.forceActiveFocus(Qt.TabFocusReason)
            for (const pause of [0, 30, 300]) {
                Keyboard.type(root.code.slice(0, 5), 30)
                Keyboard.press(Qt.Key_F12, pause)
                Keyboard.type(root.code.slice(5) + "\n", 30)
                tryVerify(() => root.codes.length === 1)
                compare(root.codes.pop(), root.code)
                compare(root.presses, 0)
            }
            Keyboard.press(Qt.Key_F12, 30)
            compare(root.presses--, 1)
        }
        compare(amount.text, "5")
        amount.forceActiveFocus(Qt.TabFocusReason)
        Keyboard.type("12", 120)
        Keyboard.press(Qt.Key_F12, 100)
        compare(root.presses, 1)
    }
    function test_whatWasTypedBeforeAScanStays() {
        items.visible = true
        for (const pause of [100, 350]) {
            amount.forceActiveFocus(Qt.TabFocusReason)
            amount.selectAll()
            Keyboard.type("3", 1000)
            Keyboard.rest(pause)
            Keyboard.scan("4001")
            Keyboard.rest(pause)
            Keyboard.scan("4002")
            tryVerify(() => root.codes.length === 2)
            compare(root.codes.join(), "4001,4002")
            compare(amount.text, "3")
            root.codes = []
        }
    }
    function test_fingersAreNoScanner_data() {
        return [
            { tag: "ten fingers on the number pad", field: amount, text: "1250.75", gap: 80 },
            { tag: "two of them nearly together", field: amount, text: "25", gap: 20 },
            { tag: "while the program is busy", field: name, text: "0912345678", gap: 120 }, // all keys come at once
            { tag: "a screen keyboard's whole word", field: name, text: "Mohamed", gap: 0, enterAfter: 150 }
        ]
    }
    function test_fingersAreNoScanner(data) {
        data.field.forceActiveFocus(Qt.TabFocusReason)
        data.field.selectAll()
        Keyboard.type(data.text, data.gap)
        Keyboard.type("\n", data.enterAfter ?? Math.max(70, data.gap))
        tryCompare(data.field, "text", data.text)
        compare(root.presses, 1)
        compare(Messages.rowCount(), 0)
    }
    function test_aHeldKeyDoesNothingTwice() {
        for (const [key, letter] of [[Qt.Key_Return, "\r"], [Qt.Key_Space, " "]]) {
            button.forceActiveFocus(Qt.TabFocusReason)
            root.presses = 0
            Keyboard.hold(key, letter)
            compare(root.presses, 1)

            risky.forceActiveFocus(Qt.TabFocusReason)
            Keyboard.hold(key, letter)
            tryVerify(() => root.named("yes").activeFocus && !root.isFading())
            Keyboard.hold(Qt.Key_Shift, "")
            compare(root.presses, 1)
            root.press("no")
            tryVerify(() => !root.isShown("yes"))
        }
        name.forceActiveFocus(Qt.TabFocusReason)
        Keyboard.hold(Qt.Key_F12, "")
        compare(root.presses, 2)
    }
    function test_aHeldKeyGoesOnWritingAndMoving() {
        for (const interval of [10, 33]) {
            name.forceActiveFocus(Qt.TabFocusReason)
            Keyboard.hold(Qt.Key_0, "0", 30, interval)
            compare(name.text, "0".repeat(31))
            Keyboard.hold(Qt.Key_Left, "", 3, interval)
            compare(name.cursorPosition, 27)
            Keyboard.hold(Qt.Key_Backspace, "\b", 25, interval)
            compare(name.text, "00000")
            amount.forceActiveFocus(Qt.TabFocusReason)
        }
        compare(Messages.rowCount(), 0)
    }
    function test_aQuestionIsAnsweredByPeople() {
        for (const [text, enterAfter] of [[root.code + "\n", 0], ["AB 1 2\n", 0], ["12\n", 0], [root.code, 300]]) {
            let yes = 0
            Messages.ask("Delete Tea?", "trash", () => ++yes)
            tryVerify(() => root.named("yes").activeFocus && !root.isFading())
            Keyboard.type(text, 15)
            if (enterAfter > 0)
                Keyboard.type("\n", enterAfter)
            wait(100)
            compare(yes, 0, text + " " + enterAfter)
            Keyboard.type("\n", 2000)
            tryVerify(() => yes === 1 && !root.isShown("yes"))
            root.closeMessages()
        }
    }
    function test_aFieldForCodesTakesThem() {
        itsCode.text = ""
        itsCode.forceActiveFocus(Qt.TabFocusReason)
        Keyboard.scan(root.code)
        compare(itsCode.text, root.code)
        compare(Messages.rowCount(), 0)
    }
    function test_aScannerMeansLatinLetters() {
        if (Qt.platform.os === "windows")
            skip("the layout is that of the machine")
        items.visible = true
        for (const [code, letters] of [["b/7x", ["لا", "ظ", "7", "ء"]], ["D1204", ["]", "1", "2", "0", "4"]], ["B4017", ["لآ", "4", "0", "1", "7"]]]) {
            name.forceActiveFocus(Qt.TabFocusReason)
            Keyboard.scan(code, letters)
            tryVerify(() => root.codes.length === 1)
            compare(root.codes.pop(), code)
            compare(name.text, "tea")

            itsCode.text = ""
            itsCode.forceActiveFocus(Qt.TabFocusReason)
            const presses = root.presses
            Keyboard.scan(code, letters)
            compare(itsCode.text, code)
            compare(root.presses, presses + 1) // its Enter
        }
        Keyboard.type("a", 1000) // the Latin layout is back
        Keyboard.scan("4001")
        compare(itsCode.text, "B4017a4001")
    }
    function test_aPageForCodesGetsThemFromEverywhere() {
        items.visible = true
        for (const place of [name, button]) {
            place.forceActiveFocus(Qt.TabFocusReason)
            Keyboard.scan("4001")
            Keyboard.scan("4002")
            tryVerify(() => root.codes.length === 2)
            compare(root.codes.join(), "4001,4002")
            root.codes = []
        }
        compare(name.text, "tea")

        Messages.ask("Delete Tea?", "trash", () => {})
        tryVerify(() => root.named("yes").activeFocus && !root.isFading())
        Keyboard.scan("4003")
        tryVerify(() => root.message().includes("waits"))
        compare(root.codes.length, 0)
        root.press("no")
        tryVerify(() => root.codes.length === 1)

        Messages.ask("Leave?", "question", () => {})
        tryVerify(() => root.named("yes").activeFocus && !root.isFading())
        Keyboard.scan("4004")
        items.visible = false // the page was left
        root.press("no")
        tryVerify(() => root.message().includes("not used"))
        compare(root.codes.length, 1)
    }
}
