import QtQuick
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Tabs"

    Tabs {
        id: tabs

        width: 600
        height: 300

        FormTab { title: "First"; icon: "tag"; Label { text: "one" } }
        FormTab { title: "Second"; icon: "tag"; Label { text: "two" } }
        FormTab { title: "Third"; icon: "tag"; Label { text: "three" } }
    }

    function cleanup() { window.LayoutMirroring.enabled = false }
    function test_showOnePageAtATime() {
        root.press("Second")
        verify(root.isShown("two") && !root.isShown("one") && !root.isShown("three"))
        root.press("First")
        verify(root.isShown("one") && !root.isShown("two"))
        keyClick(Qt.Key_Return)
        verify(root.named("First").checked, "one of them stays chosen")
    }
    function test_arrowKeysFollowTheDirectionOfReading_data() {
        return [{ tag: "ltr", mirrored: false, next: Qt.Key_Right, previous: Qt.Key_Left }, { tag: "rtl", mirrored: true, next: Qt.Key_Left, previous: Qt.Key_Right }]
    }
    function test_arrowKeysFollowTheDirectionOfReading(row) {
        window.LayoutMirroring.enabled = row.mirrored
        root.press("First")
        keyClick(row.previous)
        compare(tabs.current, 0)
        keyClick(row.next)
        keyClick(row.next)
        keyClick(row.next)
        compare(tabs.current, 2)
        keyClick(row.previous)
        compare(tabs.current, 1)
    }
}
