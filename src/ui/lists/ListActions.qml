import QtQuick
import Talvoro.Lists
import Talvoro.Ui

/// Add, edit and delete above a list, each as the user's rights and the selection allow.
Row {
    id: root

    required property RecordList list

    property string addText: qsTrId("add")
    property real buttonWidth: add.implicitWidth ///< less on a page with many actions
    property alias behindAdd: behindAdd.data
    property bool editable: list.canEdit && list.selection.count === 1
    property bool deletable: list.canDelete && list.selection.count > 0

    function edit(id: string) {
        if (root.list.canEdit)
            Forms.open(root.list, id, null)
    }
    function remove() {
        if (root.deletable)
            root.list.planRemoval(root.list.selection.ids)
    }

    ToolButton { id: add; width: root.buttonWidth; visible: root.list.kind.addRight !== ""; text: root.addText; icon.name: "plus"; enabled: root.list.canAdd; onClicked: Forms.open(root.list, "", null) }
    Row { id: behindAdd }
    ToolButton { width: root.buttonWidth; visible: root.list.kind.editRight !== ""; text: qsTrId("edit"); icon.name: "pencil-simple"; enabled: root.editable; onClicked: root.edit(root.list.selection.ids[0]) }
    ToolButton { width: root.buttonWidth; text: qsTrId("delete"); icon { name: "trash"; color: Theme.bad } enabled: root.deletable; onClicked: root.remove() }
}
