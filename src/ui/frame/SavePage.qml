import QtQuick
import Talvoro.Ui

/// A page that is saved as a whole, by the button at its foot.
Page {
    id: root

    property alias saveEnabled: save.enabled
    property alias saving: save.busy
    property bool unsaved: saveEnabled ///< whoever leaves is asked
    default property alias content: area.data
    signal saveClicked()

    onUnsavedChanged: Forms.setUnsaved(root, root.unsaved)

    FocusScope {
        id: area

        function save() { if (save.enabled) root.saveClicked() }

        focus: true
        anchors { top: parent.top; bottom: line.top; left: parent.left; right: parent.right }
        Keys.onReturnPressed: area.save()
        Keys.onEnterPressed: area.save()
    }
    Rule { id: line; anchors { left: parent.left; right: parent.right; bottom: foot.top } }
    Item {
        id: foot

        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        height: save.height + 16

        Button {
            id: save

            anchors { right: parent.right; rightMargin: 20; verticalCenter: parent.verticalCenter }
            kind: Button.Main
            icon.name: "check"
            text: qsTrId("save")
            onClicked: root.saveClicked()
        }
    }
}
