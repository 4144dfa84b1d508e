import QtQuick
import QtTest
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Fields"

    Column {
        spacing: 20

        TextField { id: text; label: "title"; text: "old"; clearable: true }
        TextField { id: price; label: "price"; content: TextField.Decimal }
        TextField { id: order; label: "order"; content: TextField.Integer }
        TextField { id: secret; label: "password"; password: true; text: "abc" }
        TextArea { id: notes; label: "notes"; minimumLines: 2; maximumLines: 3 }
        ComboField { id: combo; label: "language"; model: ["Arabic", "English", "French"] }
        TagField { id: codes; label: "codes"; tags: ["12"]; onEdited: changed => tags = changed; suggest: (text, found) => root.finders.push(found) }
        DiscountField { id: bill; label: "discount"; onEdited: changed => discount = changed }
    }
    property var finders: []

    ScrollArea { id: page; y: 560; width: 300; height: 100; contentHeight: 60; TextField { id: scrolled; label: "scrolled" } }
    TextField { id: phone; x: 400; label: "phone"; content: TextField.Digits }
    ComboField { id: low; x: 400; y: 640; label: "low"; model: ["a", "b", "c", "d"] }
    SignalSpy { id: edits; target: text; signalName: "textEdited" }
    SignalSpy { id: accepts; target: order; signalName: "accepted" }
    SignalSpy { id: activations; target: combo; signalName: "activated" }
    TextInput { id: amount; visible: false }

    function test_theMinusStandsBeforeItsNumber() {
        const startOf = number => {
            amount.text = Numbers.withUnit(number, 3, "د.ل")
            return amount.positionToRectangle(amount.text.indexOf("4") + 1).x
        }
        verify(startOf(-40.8) > startOf(40.8))
    }
    function cleanup() { window.LayoutMirroring.enabled = false }
    function write(letters: string) {
        Keyboard.type(letters, 120)
    }
    function test_whoHasJustComeReplaces_data() {
        return [
            { tag: "by the click", focused: price, slip: 0, first: "old" },
            { tag: "before", focused: text, slip: 0, first: "old" },
            { tag: "by a mouse that slips", focused: price, slip: 15, first: "old" },
            { tag: "before a mouse slips", focused: text, slip: 15, first: "old" },
            { tag: "before it slips over a letter", focused: text, slip: -11, first: "old", second: "ol" },
            { tag: "when its text is offered anew", focused: text, typed: "old", isAnew: true, slip: 0, first: "old" },
            { tag: "not when it was typed", focused: text, typed: "old", slip: 15, first: "" },
            { tag: "by a touch", focused: price, touch: true, slip: 0, first: "old" },
            { tag: "by a touch that slips", focused: price, touch: true, slip: 15, first: "old" },
            { tag: "before a touch", focused: text, touch: true, slip: 0, first: "old" }
        ]
    }
    function test_whoHasJustComeReplaces(row) {
        text.text = "old"
        price.forceActiveFocus()
        row.focused.forceActiveFocus()
        root.write(row.typed ?? "")
        if (row.isAnew)
            text.offerAnew()
        for (const selected of [row.first, row.second ?? ""]) { // a second click places the cursor
            root.tap(15, row.slip, row.touch)
            compare(text.selectedText, selected)
            wait(row.touch ? Application.styleHints.mouseDoubleClickInterval : 0) // a double tap keeps all
        }
    }
    /// Qt leaves the cursor elsewhere behind a touch than behind a click.
    function tap(x: real, slip: real, touch: bool) {
        root.settled(text)
        if (touch) {
            const finger = touchEvent(text)
            finger.press(0, text, x, 20).commit()
            finger.move(0, text, x - slip, 20).commit()
            finger.release(0, text, x - slip, 20).commit()
        } else {
            mousePress(text, x, 20)
            mouseMove(text, x - slip, 20)
            mouseRelease(text, x - slip, 20)
        }
        wait(20)
    }
    function test_aTapBesideATextMeansItsEnd_data() {
        return [
            { tag: "a number", typed: "25", mirrored: false },
            { tag: "a number in Arabic", typed: "25", mirrored: true },
            { tag: "Arabic letters", typed: "شاي", mirrored: false },
            { tag: "Arabic letters in Arabic", typed: "شاي", mirrored: true }
        ]
    }
    function test_aTapBesideATextMeansItsEnd(row) {
        window.LayoutMirroring.enabled = row.mirrored
        text.forceActiveFocus()
        text.selectAll()
        root.write(row.typed)
        for (const touch of [false, true]) {
            root.tap(text.leftPadding + text.positionToRectangle(1).x, 0, touch)
            compare(text.cursorPosition, 1)
            root.tap(text.width / 2, 0, touch)
            compare(text.cursorPosition, row.typed.length)
        }
        text.text = "old"
    }
    function test_aLongPressTakesTheFocus() {
        text.text = "old"
        price.forceActiveFocus()
        mousePress(root.settled(text), 30, 20)
        wait(Application.styleHints.mousePressAndHoldInterval + 50)
        mouseRelease(text, 30, 20)
        verify(text.activeFocus)
        tryCompare(text, "selectedText", "old")
    }
    function test_aFingerThatScrollsLeavesTheFocus() {
        page.contentHeight = 300
        price.forceActiveFocus()
        mousePress(root.settled(scrolled), 30, 30)
        for (let y = 30; y > 0; y -= 5)
            mouseMove(page, 30, y)
        mouseRelease(page, 30, 0)
        verify(page.contentY > 0)
        wait(Application.styleHints.mousePressAndHoldInterval + 50)
        verify(price.activeFocus)
        page.contentHeight = 60
        page.contentY = 0
    }
    function test_whatIsTypedReplacesTheText() {
        price.forceActiveFocus()
        keyClick(Qt.Key_Tab, Qt.ShiftModifier)
        root.write("new")
        compare(text.text, "new")
        edits.clear()
        root.press("clear")
        compare(text.text, "")
        compare(edits.count, 1)
    }
    function test_aTextThatIsTooLongIsReadFromItsBeginning() {
        price.forceActiveFocus()
        text.text = "a company whose name has far more letters than its field can show"
        verify(text.positionToRectangle(0).x >= 0)
        text.forceActiveFocus()
        keyClick(Qt.Key_End)
        verify(text.positionToRectangle(0).x < 0)
        price.forceActiveFocus()
        verify(text.positionToRectangle(0).x >= 0)
        text.text = "old"
    }
    function test_onlyNumbers_data() {
        return [
            { tag: "second point", field: price, typed: "1.2.5", text: "1.25" },
            { tag: "comma", field: price, typed: "12,7", text: "12.7" },
            { tag: "comma before thousands", field: price, typed: "1,250", text: "1.250" },
            { tag: "Arabic comma", field: price, typed: "0،5", text: "0.5" },
            { tag: "comma behind a point", field: price, typed: "1.2,5", text: "1.25" },
            { tag: "keys of an Arabic keyboard", field: price, typed: "2ز5", text: "2.5" },
            { tag: "pasted comma", field: price, pasted: "12,7", text: "12.7" },
            { tag: "pasted comma that may be either", field: price, pasted: "1,250", text: "", error: "1,250" },
            { tag: "letter", field: price, typed: "1a2", text: "12" },
            { tag: "pasted Arabic digits", field: price, pasted: "١٢٫٥", text: "12.5" },
            { tag: "pasted words", field: price, pasted: "12 LYD", text: "" },
            { tag: "no point", field: order, typed: "12.57", text: "12", error: "whole" },
            { tag: "nothing before the point", field: order, typed: "،5", text: "", error: "whole" },
            { tag: "typed after a refused paste", field: order, pasted: "2.5", typed: "34", text: "34" },
            { tag: "points of a phone number", field: phone, typed: "01.23.4", text: "01234", error: "whole" }
        ]
    }
    function test_onlyNumbers(row) {
        row.field.clear()
        row.field.forceActiveFocus()
        if (row.pasted) {
            amount.text = row.pasted
            amount.selectAll()
            amount.copy()
            keyClick(Qt.Key_V, Qt.ControlModifier)
        }
        root.write(row.typed ?? "")
        compare(row.field.text, row.text)
        const why = row.field.Accessible.description
        verify(row.error ? why.includes(row.error) : why === "", why)
    }
    function test_noDigitsAreJoinedOverAPoint() {
        order.text = "10"
        order.forceActiveFocus()
        root.write(".5")
        compare(order.text, "10")
        keyClick(Qt.Key_A, Qt.ControlModifier)
        root.write("2.5")
        compare(order.text, "2")
        accepts.clear()
        keyClick(Qt.Key_Return)
        compare(accepts.count, 0)
        verify(order.Accessible.description !== "")
        keyClick(Qt.Key_Return)
        compare(accepts.count, 1)
        root.write("0.7")
        keyClick(Qt.Key_Backspace)
        root.write("34")
        compare(order.text, "234")
        compare(order.Accessible.description, "")
    }
    function test_cellsOfATable() {
        const paste = (cells, field) => {
            amount.text = cells
            amount.selectAll()
            amount.copy()
            field.forceActiveFocus()
            keyClick(Qt.Key_V, Qt.ControlModifier)
        }
        edits.clear()
        paste("tea\t12\n", text)
        compare(text.text, "tea 12")
        compare(edits.count, 1)
        text.text = "old"
        paste("12.5\n", price)
        compare(price.text, "12.5")
        paste("56\n78\n", codes)
        keyClick(Qt.Key_Return)
        compare(codes.tags, ["12", "56", "78"])
        codes.tags = ["12"]
    }
    function test_passwordIsShownOnDemand() {
        compare(secret.displayText, "•••")
        root.press("show password")
        compare(secret.displayText, "abc")
        root.press("hide password")
        compare(secret.displayText, "•••")
    }
    function test_errorTakesItsRoomBelow() {
        const height = text.height
        text.error = "field required"
        verify(text.height > height + 10)
        text.error = ""
        compare(text.height, height)
    }
    function test_textAreaGrowsThenScrolls() {
        const height = notes.height
        notes.forceActiveFocus()
        root.write("a")
        for (let i = 0; i < 2; ++i)
            keyClick(Qt.Key_Return)
        verify(notes.height > height)
        const most = notes.height
        keyClick(Qt.Key_Return)
        compare(notes.height, most)
        keyClick(Qt.Key_Tab)
        verify(combo.activeFocus)
    }
    function test_comboByKeysAndMouse() {
        combo.forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Down)
        compare(combo.currentIndex, 1)
        keyClick(Qt.Key_Space)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        compare(combo.currentIndex, 2)
        tryVerify(() => !combo.popup.visible) // while it fades, a click opens nothing
        mouseClick(root.settled(combo))
        root.press("Arabic")
        compare(combo.currentIndex, 0)
        tryVerify(() => !combo.popup.visible)
        compare(activations.count, 3)
    }
    function test_tags() {
        codes.forceActiveFocus()
        root.write("34")
        keyClick(Qt.Key_Return)
        compare(codes.tags, ["12", "34"])
        root.write("3")
        root.finders.pop()(["34", "35"])
        root.finders[0](["late"]) // of what was typed before
        tryVerify(() => root.isShown("35") && !root.isShown("late"))
        root.press("35")
        compare(codes.tags, ["12", "34", "35"])
        keyClick(Qt.Key_Return) // nothing typed
        root.write("9")
        keyClick(Qt.Key_Backspace)
        keyClick(Qt.Key_Backspace)
        compare(codes.tags, ["12", "34"])
        root.write("34") // is there already
        price.forceActiveFocus()
        compare(codes.tags, ["12", "34"])
    }
    function test_aTapBesideATypedTagLeavesItsCursor() {
        window.LayoutMirroring.enabled = true
        codes.forceActiveFocus()
        root.write("25")
        mouseClick(root.settled(codes), codes.width / 2, 20)
        root.write("0")
        price.forceActiveFocus()
        compare(codes.tags, ["12", "250"])
        codes.tags = ["12"]
    }
    function test_pressOnAnEmptyPlaceEndsTyping() {
        mouseClick(root.settled(scrolled))
        verify(scrolled.activeFocus)
        mouseClick(scrolled.parent, 20, 80)
        verify(!scrolled.activeFocus)
    }
    function test_popupNeverCoversItsField_data() { return [{ tag: "normal", scale: 1 }, { tag: "large", scale: 1.5 }] }
    function test_popupNeverCoversItsField(row) {
        Theme.appScale = row.scale
        low.y = 640 / row.scale
        low.popup.open()
        tryVerify(() => low.popup.opened)
        const list = low.popup.contentItem
        const end = list.mapToItem(null, 0, list.height).y
        const field = low.mapToItem(null, 0, 0).y
        verify(end <= field && end > field - 10 * row.scale, `${end} above ${field}`)
        verify(list.mapToItem(null, 0, 0).y >= 0)
        low.popup.close()
        tryVerify(() => !low.popup.visible)
        Theme.appScale = 1
    }
    function test_discount() {
        bill.discount = { type: "Percentage", value: 5, currency: { symbol: "", code: "LYD", name: "dinar" } }
        compare(bill.text, "5")
        bill.forceActiveFocus()
        root.write("12.3456")
        compare(bill.text, "12.345")
        compare(bill.discount.value, 12.345)
        price.forceActiveFocus()
        root.press("LYD")
        compare(bill.discount.type, "Value")
        compare(bill.discount.value, 12.345)
        Keyboard.type("7", 120)
        compare(bill.discount.value, 7)
        keyClick(Qt.Key_Backspace)
        compare(bill.text, "")
        compare(bill.discount.value, 0)
        root.write(".5")
        compare(bill.text, ".5")
        compare(bill.discount.value, 0.5)
        bill.discount = { type: "Value", value: 3.125 }
        compare(bill.text, "3.125")
        verify(root.isShown("$"), "without a currency")
    }
}
