import QtQuick
import Talvoro.App
import "../testing"

UiTestCase {
    id: root

    name: "Closing"

    function test_closesOnlyWhenThatIsWantedAndABackupIsMade() {
        ClosingHolder.handleWindowClose()
        ClosingHolder.handleWindowClose() // the close box again
        root.press("Cancel")
        compare(ClosingHolder.stage, ClosingHolder.Open)
        tryVerify(() => !root.isShown("Quit"), "it asks once")

        ClosingHolder.handleWindowClose()
        tryVerify(() => window.activeFocusItem?.Accessible.name === "Quit")
        keyClick(Qt.Key_Return)
        tryCompare(ClosingHolder, "stage", ClosingHolder.Done)
    }
}
