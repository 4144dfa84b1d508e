import QtQuick
import QtTest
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
        keyClick(Qt.Key_Tab)
        keyClick(Qt.Key_Space)
        compare(more.count, 1)
    }
}
