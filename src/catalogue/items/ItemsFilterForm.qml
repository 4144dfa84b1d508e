pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// In which the user narrows a view of items.
FilterForm {
    id: root

    property bool statesOffered: false ///< inactive and deleted items

    readonly property var values: editor.values

    component SearchIn: CheckRow {
        required property string key

        checked: root.values[key] === true
        onToggled: root.editor.set(key, checked)
    }

    iconName: "funnel-simple"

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
    Section {
        title: qsTrId("Search Options")

        Column {
            width: parent?.width ?? 0

            SearchIn { width: parent.width; key: "searchInNames"; text: qsTrId("Search in Names") }
            SearchIn { width: parent.width; key: "searchInCodes"; text: qsTrId("Search in Codes") }
            SearchIn { width: parent.width; key: "searchInNotes"; text: qsTrId("Search in Notes") }
            SearchIn { width: parent.width; key: "searchInTags"; text: qsTrId("Search in Tags") }
            SearchIn { width: parent.width; key: "searchInDescription"; text: qsTrId("Search in Description") }
        }
    }
}
