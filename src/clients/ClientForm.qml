import QtQuick
import Talvoro.Catalogue
import Talvoro.Session
import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add client")
    editTitle: qsTrId("edit client")
    onVisibleChanged: if (visible) name.focusEditor()

    SectionFlow {
        width: parent?.width ?? 0
        paired: width >= 600 // else so much would need scrolling

        FormPicture { key: "profileImage"; wide: true }
        FormText { id: name; key: "name"; title: qsTrId("name"); mandatory: true }
        FormText { readonly property bool takesCodes: true; key: "number"; title: qsTrId("client number"); digits: true }
        FormRows {
            key: "contacts"
            title: qsTrId("contacts")
            addText: qsTrId("add contact")
            fresh: ({ type: "PHONE", value: "0" })
            delegate: ContactRow {}
        }
        FormPicker { key: "category"; title: qsTrId("category"); list: Session.lists.clientCategories }
        FormTags { key: "tags"; title: qsTrId("tags"); suggest: (typed, found) => knownTags.find(typed, found) }
        TagSuggestions { id: knownTags }
        AddressFields { countries: Session.lists.countries }
        FormSwitch { key: "isActive"; title: qsTrId("active / inactive"); yesText: qsTrId("active"); noText: qsTrId("inactive"); noTone: Theme.bad }
        FormSwitch { key: "isCustomer"; title: qsTrId("is this client a customer?"); yesText: qsTrId("customer"); noText: qsTrId("non-customer") }
        FormSwitch { key: "isSupplier"; title: qsTrId("is this client a supplier?"); yesText: qsTrId("supplier"); noText: qsTrId("non-supplier") }
    }
}
