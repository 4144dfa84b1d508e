import QtQuick
import Talvoro.Settings
import "../testing"

UiTestCase {
    id: root

    name: "UnitsPage"

    UnitsPage { anchors.fill: parent }

    function test_addsByKeyboard() {
        root.press("add")
        tryVerify(() => window.activeFocusItem.Accessible.name === "name")
        verify(!root.named("save").enabled)
        root.write("صندوق")
        keyClick(Qt.Key_Return)
        tryVerify(() => !root.isShown("save"))
        root.named("صندوق")
    }
}
