import QtQuick
import QtTest
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Buttons"

    Column {
        id: column

        Button { id: button; text: "save" }
        TwoWaySwitch { id: twoWay; yesText: "show"; noText: "hide" }
        ChoiceBar { id: bar; width: 300; options: [{ text: "paid", value: true }, { text: "both", value: undefined }, { text: "unpaid", value: false }]; onChosen: value => bar.value = value }
        ChoiceBar { id: costs; width: 300; options: [{ text: "average", value: 5 }, { text: "previous", value: 4 }, { text: "new", value: 5 }]; onChosen: value => costs.value = value }
        CheckRow { id: check; text: "print" }
        BlockedInputOverlay { id: overlay; Button { id: inner; text: "inner" } }
        IconButton { id: plus; text: "+" }
    }
    SignalSpy { id: clicks; target: button; signalName: "clicked" }
    SignalSpy { id: steps; target: plus; signalName: "clicked" }
    SignalSpy { id: toggles; target: twoWay; signalName: "toggled" }
    SignalSpy { id: checks; target: check; signalName: "toggled" }
    SignalSpy { id: innerClicks; target: inner; signalName: "clicked" }

    function init() {
        for (const spy of [clicks, toggles, checks, innerClicks])
            spy.clear()
    }
    function test_equalOptionsAreChosenTogether() {
        const chosen = () => ["average", "previous", "new"].filter(name => root.named(name).checked).join()
        root.press("new")
        compare(chosen(), "average,new")
        root.press("new")
        compare(chosen(), "average,new")
        keyClick(Qt.Key_Left)
        compare(chosen(), "previous")
        keyClick(Qt.Key_Left)
        compare(chosen(), "average,new")
    }
    function test_pressedByMouseAndKeys() {
        root.press("save")
        compare(clicks.count, 1)
        verify(!button.visualFocus)
        twoWay.forceActiveFocus()
        keyClick(Qt.Key_Tab, Qt.ShiftModifier)
        verify(button.visualFocus)
        for (const key of [Qt.Key_Space, Qt.Key_Return, Qt.Key_Enter])
            keyClick(key)
        compare(clicks.count, 4)
    }
    function test_aDoubleClickPressesOnceAndStepsTwice() {
        root.doubleClick("save")
        compare(clicks.count, 1)
        root.doubleClick("+")
        compare(steps.count, 2)
        plus.once = true
        root.doubleClick("+")
        compare(steps.count, 3)
    }
    function test_busyButtonWaitsAndKeepsTheFocus() {
        button.forceActiveFocus(Qt.TabFocusReason)
        button.busy = true
        mouseClick(root.settled(button))
        keyClick(Qt.Key_Return)
        compare(clicks.count, 0)
        button.busy = false
        verify(button.activeFocus)
        button.enabled = false
        button.busy = true
        button.busy = false
        verify(!button.enabled)
        button.enabled = true
    }
    function test_twoWaySwitch_data() { return [{ tag: "left to right", mirrored: false }, { tag: "right to left", mirrored: true }] }
    function test_twoWaySwitch(row) {
        column.LayoutMirroring.enabled = row.mirrored
        column.LayoutMirroring.childrenInherit = true
        twoWay.checked = false
        const yesSide = row.mirrored ? twoWay.width - 20 : 20
        mouseClick(root.settled(twoWay), yesSide, 10)
        verify(twoWay.checked)
        mouseClick(root.settled(twoWay), yesSide, 10) // the side that holds already
        verify(twoWay.checked)
        compare(toggles.count, 1)
        keyClick(row.mirrored ? Qt.Key_Left : Qt.Key_Right)
        verify(!twoWay.checked)
        keyClick(Qt.Key_Space)
        verify(twoWay.checked)
        keyClick(Qt.Key_Return)
        verify(!twoWay.checked)
        compare(toggles.count, 4)
        column.LayoutMirroring.enabled = false
    }
    function test_choiceBar() {
        compare(root.named("both").checked, true)
        root.press("unpaid")
        compare(bar.value, false)
        keyClick(Qt.Key_Right) // at the end already
        compare(bar.value, false)
        keyClick(Qt.Key_Left)
        keyClick(Qt.Key_Left)
        compare(bar.value, true)
        keyClick(Qt.Key_Tab)
        verify(check.activeFocus, "Tab stops once")
    }
    function test_checkRow() {
        mouseClick(root.settled(check))
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Space)
        verify(check.checked)
        compare(checks.count, 3)
    }
    function test_blockedInput() {
        overlay.blocked = true
        mouseClick(root.settled(inner))
        compare(innerClicks.count, 0)
        overlay.blocked = false
        mouseClick(root.settled(inner))
        compare(innerClicks.count, 1)
    }
}
