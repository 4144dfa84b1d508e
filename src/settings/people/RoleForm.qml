pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Settings
import Talvoro.Ui

RecordForm {
    id: root

    addTitle: qsTrId("add role")
    editTitle: qsTrId("edit role")

    function save() {
        // The name of a role that came with the program is a key until its first change here.
        root.editor.set("name", qsTrId(name.value))
        root.editor.save()
    }

    FormText { id: name; key: "name"; title: qsTrId("name"); mandatory: true; translated: true; wide: true }
    FormField {
        id: permissions

        function grant(right: string, granted: bool) {
            permissions.edit(PermissionGroups.rights.filter(other => other === right ? granted : permissions.value.includes(other)))
        }

        key: "permissions"
        wide: true

        Column {
            width: parent.width
            spacing: 16

            Repeater {
                model: PermissionGroups.groups
                delegate: Column {
                    id: group

                    required property var modelData

                    anchors { left: parent.left; right: parent.right }

                    Heading { anchors { left: parent.left; right: parent.right } text: qsTrId(group.modelData.title); bottomPadding: 4 }
                    Flow {
                        id: switches

                        readonly property int columns: Math.max(1, Math.floor(width / 250))

                        anchors { left: parent.left; right: parent.right }

                        Repeater {
                            model: group.modelData.rights
                            delegate: CheckRow {
                                required property string modelData

                                width: Math.floor(switches.width / switches.columns)
                                text: qsTrId(modelData)
                                checked: permissions.value?.includes(modelData) ?? false
                                onToggled: permissions.grant(modelData, checked)
                            }
                        }
                    }
                }
            }
        }
    }
}
