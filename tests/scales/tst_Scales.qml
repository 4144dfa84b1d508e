import QtQuick
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Scales
import Talvoro.Session
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "Scales"

    readonly property OpenDocument bill: Session.lists.documents.till.current
    property string scaleId
    property var answer: null

    /// The shop's scale is called by the weight that it shows.
    function useScale(weight: string) {
        scale.set("port", weight)
        scale.save()
        tryVerify(() => !scale.saving && root.scaleId !== "")
        settings.set("defaultSmartScale", root.scaleId)
        settings.save()
        tryVerify(() => TillScale.scale.port === weight)
    }

    function cleanup() { tryVerify(() => !isShown("Cancel")) } // a dialog that closes still covers the page

    function test_takesAQuantityFromTheScale() {
        const value = { value: 4, price: { id: "aaaaaaaaaaaaaaaaaaaaaaaa", name: "Retail" }, id: "bbbbbbbbbbbbbbbbbbbbbbbb" }
        Session.lists.documents.till.addItem({ id: "cccccccccccccccccccccccc", name: "Apples", costPrice: 1, isService: true, isActive: true, isSalable: true, isQuantityDividable: true,
                                               salePriceList: [value], defaultSalePrice: value, codes: [], tags: [], itemNotes: [], taxes: [], media: [], supportedPrintStations: [] })
        tryVerify(() => bill.lineCount === 1 && !isFading())
        doubleClick("Apples")
        compare(named("Quantity"), window.activeFocusItem)
        verify(!isShown("Click to set the weight from the scale"))

        tryVerify(() => settings.ready)
        useScale("1.25")
        named("Connected")
        named("1.250")
        press("Click to set the weight from the scale")
        compare((named("Quantity") as TextField).text, "1.25")

        for (const nothing of ["0", "-0.5", "unplugged"]) {
            useScale(nothing)
            tryVerify(() => TillScale.weight === Number(nothing) || nothing === "unplugged" && TillScale.status === ScaleLink.Disconnected)
            press("Click to set the weight from the scale")
            named("The scale shows no weight.")
            closeMessages()
        }
        press("Save")
        tryVerify(() => bill.total === 5)
    }

    function test_findsABluetoothScale() {
        Forms.show("Scales/ScaleDiscovery", {}, scale => root.answer = scale)
        press("Telephone")
        named("Connection failed: switch the scale on, bring it near and try again.")
        closeMessages()
        press("Counter scale")
        tryVerify(() => root.answer !== null)
        compare(root.answer, { name: "Counter scale", address: "A0:00:00:00:00:01", notifyUUID: "0000ffe1-0000-1000-8000-00805f9b34fb" })

        Forms.show("Scales/ScaleDiscovery", {}, scale => root.answer = scale)
        press("Headphones")
        named("Automatic detection failed. Please select manually.")
        verify(isShown("Channel: \u20680x2A19\u2069"))
        press("Service: \u20680xFFE0\u2069")
        press("Channel: \u20680xFFE1\u2069")
        tryVerify(() => root.answer.name === "Headphones")
    }

    RecordEditor {
        id: scale

        list: Session.lists.smartScales
        preset: ({ name: "Counter", type: "serial", baudRate: 9600 })
        onSaved: record => root.scaleId = record.id
    }
    RecordEditor { id: settings; list: Session.lists.settings }
    BillEditorBody { anchors.fill: parent; document: root.bill }
}
