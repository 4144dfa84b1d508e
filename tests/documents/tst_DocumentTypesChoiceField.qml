import QtQuick
import Talvoro.Documents
import "../testing"

UiTestCase {
    id: root

    name: "DocumentTypesChoiceField"

    DocumentTypesChoiceField { id: field; onPicked: records => field.records = records }

    function test_pick() {
        compare(field.text, "")
        root.press("Document types")
        root.press("Purchase return")
        compare(field.text, "Purchase return")
        root.press("Inventory count")
        compare(field.text, "2 selected")
        compare(field.records.map(record => record.id), ["PurchaseReturn", "Inventory"])
        root.press("Select all")
        compare(field.text, "9 selected")
        verify(!root.isShown("Add"))
    }
}
