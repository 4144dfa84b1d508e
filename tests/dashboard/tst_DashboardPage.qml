import QtQuick
import QtTest
import Talvoro.Dashboard
import Talvoro.Lists
import Talvoro.Pos
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "DashboardPage"

    Component { id: dashboard; DashboardPage { anchors.fill: parent; focus: true } }
    Item { id: place; anchors.fill: parent }
    RecordEditor { id: item; list: Session.lists.items; onFailed: message => console.warn(message) }
    SignalSpy { id: saved; target: item; signalName: "saved" }
    Till { id: till }

    function amount(name: string, value: string) { root.figure(name, (value + " " + Theme.currencySign).trim()) }
    function figure(name: string, text: string) { root.named(name + ": " + Translator.isolated(text)) }
    function test_figures() {
        const page = createTemporaryObject(dashboard, place)
        root.figure("Bills", "0")
        root.figure("Markup", "—")
        root.named("There are no sales in this period")

        root.press("Current shift")
        root.press("Custom range")
        root.press("Show results")
        root.named("Custom range")
        root.figure("Bills", "0")
    }
    function test_sales() {
        tryVerify(() => item.ready)
        item.set("name", "Tea")
        item.set("isService", true) // of which there is always enough
        item.set("costPrice", 4)
        item.set("salePriceList.0.value", 10)
        item.save()
        tryCompare(saved, "count", 1)
        const bills = Session.lists.documents.till
        bills.addItem(saved.signalArguments[0][0])
        tryVerify(() => bills.current.total === 10)
        till.pay(till.defaultMethod.id)
        tryVerify(() => Session.lists.documents.losses() === "")

        createTemporaryObject(dashboard, place)
        root.figure("Bills", "1")
        root.amount("Net sales", "10")
        root.amount("Total profits", "6")
        root.amount("Net profits", "6")
        root.figure("Markup", "150%")
    }
}
