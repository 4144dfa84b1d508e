import QtQuick
import Talvoro.Dashboard
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "DashboardPage"

    Component { id: dashboard; DashboardPage { anchors.fill: parent; focus: true } }
    Item { id: place; anchors.fill: parent }

    function figure(name: string, text: string) { root.named(name + ": " + Translator.isolated(text)) }
    function test_figures() {
        const page = createTemporaryObject(dashboard, place)
        root.figure("Transactions", "0")
        root.figure("Profit margin", "—")
        root.named("No data found")

        root.press("Current shift")
        root.press("Custom range")
        root.press("Apply")
        root.named("Custom range")
        root.figure("Transactions", "0")
    }
}
