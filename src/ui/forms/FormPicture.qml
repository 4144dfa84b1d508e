import QtQuick
import QtQuick.Dialogs
import Talvoro.Ui

/// A picture in a form: a face or, as a `whole`, a logo. Pressing it offers to choose another one or to remove it.
FormField {
    id: root

    property bool whole: false ///< nothing of it is cut off
    property string symbol: "user" ///< while there is none
    property string emptyText  ///< in place of that

    ButtonBase {
        id: face

        anchors.left: parent.left
        implicitWidth: 100
        implicitHeight: 100
        text: qsTrId("Add Image")
        onClicked: menu.openAt(face)

        background: Rectangle {
            radius: width / 2
            color: logo.status === Image.Ready ? Theme.sheet : Theme.sunk // as white as the grounds of most logos
            border { width: logo.status === Image.Ready ? 1 : 0; color: Theme.rule }

            Icon { visible: root.emptyText === ""; anchors.centerIn: parent; name: root.symbol; size: 50; color: Theme.soft }
            Label { visible: logo.status !== Image.Ready; anchors.centerIn: parent; text: root.emptyText; color: Theme.soft; Accessible.ignored: true }
            Avatar { visible: !root.whole && !root.isEmpty; anchors.fill: parent; color: Theme.sunk; name: " "; picture: Files.urlOf(root.value ?? "") }
            Image {
                id: logo

                anchors { fill: parent; margins: 15 } // its corners lie in the circle
                source: root.whole ? Files.urlOf(root.value ?? "") : ""
                sourceSize { width: 2 * width; height: 2 * height }
                fillMode: Image.PreserveAspectFit
                asynchronous: true
            }
            HoverFace { control: face; anchors.fill: parent; radius: width / 2 }
            FocusRing { control: face; radius: width / 2 }
        }
    }
    Menu {
        id: menu

        entries: {
            const entries = [{ text: qsTrId("Upload new image"), icon: "image", choose: () => Files.choose(files) }]
            if (!root.isEmpty)
                entries.push({ text: qsTrId("Remove Image"), icon: "trash", choose: () => Messages.ask(qsTrId("remove the picture?"), "trash", () => root.editor.setPicture(root.path, "")) })
            return entries
        }
    }
    FileDialog {
        id: files

        nameFilters: [qsTrId("pictures") + " (*.png *.jpg *.jpeg *.svg *.webp)"]
        onAccepted: root.editor.setPicture(root.path, selectedFile)
    }
}
