import QtQuick
import Talvoro.Dashboard
import "../testing"

UiTestCase {
    id: root

    name: "DashboardPage"

    Component { id: dashboard; DashboardPage { anchors.fill: parent; focus: true } }
    Item { id: place; anchors.fill: parent }

    function test_figures() {
        const page = createTemporaryObject(dashboard, place)
        root.named("Transactions: \u20680\u2069")
        root.named("Profit margin: \u2068—\u2069")
        root.named("No data found")

        root.press("Current shift")
        root.press("Custom range")
        root.press("Apply")
        root.named("Custom range")
        root.named("Transactions: \u20680\u2069")
    }
}
