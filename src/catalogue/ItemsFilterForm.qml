import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// In which the user narrows a view of items. Answers with the new filter.
DialogFrame {
    id: root

    required property var filter
    property bool statesOffered: false ///< inactive and deleted items

    component SearchIn: FormField {
        id: place

        property string name

        CheckRow { text: place.name; checked: place.value === true; onToggled: place.edit(checked) }
    }

    title: qsTrId("search filters")
    iconName: "funnel-simple"
    acceptText: qsTrId("apply")
    onAccepted: root.answer(root.editor.values)

    editor: RecordEditor { preset: root.filter }

    FormChoice {
        visible: root.statesOffered
        key: "activityStatus"
        title: qsTrId("Show Active Items")
        options: [{ text: qsTrId("active"), value: "active" }, { text: qsTrId("both"), value: "notSpecified" }, { text: qsTrId("inactive"), value: "inactive" }]
    }
    FormChoice {
        visible: root.statesOffered
        key: "deletedStatus"
        title: qsTrId("Show Deleted Items")
        options: [{ text: qsTrId("unDeleted"), value: "undeleted" }, { text: qsTrId("both"), value: "notSpecified" }, { text: qsTrId("deleted"), value: "deleted" }]
    }
    FormPicker { key: "groups"; title: qsTrId("parent group"); list: Session.lists.itemGroups; several: true }
    Section { wide: true; title: qsTrId("Search Options"); Rule { width: parent.width } }
    SearchIn { key: "searchInNames"; name: qsTrId("Search in Names") }
    SearchIn { key: "searchInCodes"; name: qsTrId("Search in Codes") }
    SearchIn { key: "searchInNotes"; name: qsTrId("Search in Notes") }
    SearchIn { key: "searchInTags"; name: qsTrId("Search in Tags") }
    SearchIn { key: "searchInDescription"; name: qsTrId("Search in Description") }
}
