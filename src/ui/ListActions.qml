import QtQuick
import Talvoro.Data
import Talvoro.Ui

/// Add, edit and delete above a list, each as the user's rights and the selection allow.
Row {
    id: root

    required property RecordList list
    property Selection selection: list.selection

    readonly property bool addable: list.canAdd
    readonly property bool editable: list.canEdit && selection.count === 1
    readonly property bool deletable: list.canDelete && selection.count > 0

    function edit(id: string) {
        if (root.list.canEdit)
            Forms.open(root.list, id, null)
    }
    function remove() {
        if (root.deletable)
            Messages.askForDeletion(() => root.list.remove(root.selection.ids))
    }

    ToolButton { visible: root.list.kind.addRight !== ""; text: qsTrId("add"); icon.name: "plus"; enabled: root.addable; onClicked: Forms.open(root.list, "", null) }
    ToolButton { visible: root.list.kind.editRight !== ""; text: qsTrId("edit"); icon.name: "pencil-simple"; enabled: root.editable; onClicked: root.edit(root.selection.ids[0]) }
    ToolButton { text: qsTrId("delete"); icon { name: "trash"; color: Theme.bad } enabled: root.deletable; onClicked: root.remove() }

    Connections {
        target: root.list

        function onRemoveFailed(reasons: string) { Messages.showErrorToast(reasons) }
    }
}
