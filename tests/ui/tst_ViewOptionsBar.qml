import QtQuick
import QtTest
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "ViewOptionsBar"

    ViewOptionsBar { id: bar; width: 800; onViewTypeChosen: type => bar.viewType = type }
    SignalSpy { id: chosen; target: bar; signalName: "viewTypeChosen" }
    SignalSpy { id: filters; target: bar; signalName: "filtersClicked" }
    SignalSpy { id: preferences; target: bar; signalName: "preferencesClicked" }
    SignalSpy { id: everything; target: bar; signalName: "selectAllClicked" }

    function test_viewControl_data() {
        return [
            { tag: "no types", types: [], filters: true, options: false, filterButton: true },
            { tag: "nothing to choose", types: ["list"], filters: false, options: false, filterButton: false },
            { tag: "one type and filters", types: ["list"], filters: true, options: true, filterButton: false },
            { tag: "two types", types: ["list", "grid"], filters: false, options: true, filterButton: false }
        ]
    }
    function test_viewControl(row) {
        bar.viewTypes = row.types
        bar.filtersOffered = row.filters
        compare([root.isShown("View Options"), root.isShown("search filters")], [row.options, row.filterButton])
    }
    function test_menu() {
        bar.viewTypes = ["list", "grid"]
        bar.viewType = "list"
        bar.filtersOffered = true
        bar.preferencesOffered = true
        root.press("View Options")
        verify(root.named("list view").checked)
        verify(root.named("grid view").y < root.named("list view").y)
        verify(!root.isShown("tree view"))
        root.press("grid view")
        compare(chosen.signalArguments[0][0], "grid")
        tryVerify(() => !root.isShown("grid view"))
        root.press("View Options")
        for (const key of [Qt.Key_Down, Qt.Key_Down, Qt.Key_Down, Qt.Key_Down, Qt.Key_Return])
            keyClick(key)
        compare(preferences.count, 1)
        tryVerify(() => !root.isShown("grid view"))
        root.press("View Options")
        root.press("search filters")
        compare(filters.count, 1)
        tryVerify(() => !root.isShown("grid view"))
    }
    function test_searchAndSelectAll() {
        bar.selectAllOffered = true
        for (const width of [601, 600]) {
            bar.width = width
            root.press("select all")
        }
        compare(everything.count, 2)
        bar.width = 800
        bar.focusSearch()
        keyClick("a")
        compare(bar.searchText, "a")
        root.press("clear")
        compare(bar.searchText, "")
    }
}
