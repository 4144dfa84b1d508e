import QtQuick
import Talvoro.Lists

/// An address among the sections of a form, under the key "address".
SectionFlow {
    id: root

    required property RecordList countries

    width: parent.width

    Section { wide: true; title: qsTrId("address"); Rule { width: parent.width } }
    FormText { key: "address.line1"; title: qsTrId("line 1") }
    FormText { key: "address.line2"; title: qsTrId("line 2") }
    FormText { key: "address.city"; title: qsTrId("city") }
    FormText { key: "address.state"; title: qsTrId("state") }
    FormPicker { key: "address.country"; title: qsTrId("country"); list: root.countries }
    FormText { key: "address.postalCode"; title: qsTrId("postal code"); digits: true }
}
