import QtQuick
import QtTest
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Menu"

    SideMenu {
        id: menu

        height: 700
        userName: "salma"
        currentKey: "units"
        entries: [{ key: "pos", text: "POS", icon: "cash-register" }, { key: "units", text: "units", icon: "ruler" },
                  { key: "users", text: "users", icon: "user-gear" }, { key: "clients", text: "clients", icon: "users-three" }]
        badges: ({ users: 2, notifications: 3 })
        onEntryClicked: key => menu.currentKey = key
    }
    SignalSpy { id: more; target: menu; signalName: "moreClicked" }
    Menu { id: actions; entries: [{ text: "edit", icon: "pencil-simple", choose: () => {} }] }
    Menu { id: copying; property int copies: 0; entries: [{ text: "copy", icon: "copy", choose: () => ++copying.copies }] }
    Component { id: copy; Menu { entries: [{ text: "copy", icon: "copy", choose: () => {} }] } }
    Component { id: row; Button { text: "more" } }

    function test_arrowKeysWalkThroughTheEntries() {
        root.press("POS")
        compare(menu.currentKey, "pos")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Down)
        tryVerify(() => root.named("users").reachedByKeys)
        compare(menu.currentKey, "pos")
        keyClick(Qt.Key_Return)
        compare(menu.currentKey, "users")
        keyClick(Qt.Key_Up)
        verify(root.named("units").reachedByKeys)
        for (const [key, entry] of [[Qt.Key_End, "clients"], [Qt.Key_Home, "POS"], ["u", "units"], ["u", "users"], ["p", "POS"]]) {
            typeof key === "string" ? Keyboard.type(key, 120) : keyClick(key)
            tryVerify(() => root.named(entry).reachedByKeys, entry)
        }
        keyClick(Qt.Key_Tab)
        keyClick(Qt.Key_Space)
        compare(more.count, 1)
    }
    function test_opensInLineWithTheEndOfItsButton_data() { return [{ tag: "left to right", mirrored: false }, { tag: "right to left", mirrored: true }] }
    function test_opensInLineWithTheEndOfItsButton(data) {
        const button = row.createObject(menu.parent, { x: 400 }) as Button
        const fresh = copy.createObject(menu.parent) as Menu // has never been open
        button.LayoutMirroring.enabled = data.mirrored
        fresh.openAt(button)
        tryVerify(() => fresh.opened)
        compare(fresh.x, data.mirrored ? 0 : button.width - fresh.width)
        fresh.close()
        tryVerify(() => !fresh.visible)
        fresh.destroy()
        button.destroy()
    }
    function test_aSecondClickWhileItFadesDoesNothing() {
        Theme.quick = 1000
        const button = row.createObject(menu.parent) as Button
        copying.openAt(button)
        tryVerify(() => copying.opened)
        const entry = root.named("copy")
        mouseClick(entry)
        compare(copying.copies, 1)
        verify(copying.visible)
        mouseClick(entry)
        compare(copying.copies, 1)
        Theme.quick = 1
        tryVerify(() => !copying.visible)
        button.destroy()
    }
    function test_opensAtAnotherButtonWhenTheFirstIsGone() {
        for (let i = 0; i < 2; ++i) {
            const button = row.createObject(menu.parent) as Button
            actions.openAt(button)
            tryVerify(() => actions.opened)
            actions.close()
            tryVerify(() => !actions.visible)
            button.destroy()
            tryVerify(() => !actions.parent)
        }
    }
}
