pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Dialogs
import Talvoro.Ui

/// A person's picture in a form. Pressing it offers to choose another one or to remove it.
FormField {
    id: root

    ButtonBase {
        id: face

        anchors.left: parent.left
        implicitWidth: 100
        implicitHeight: 100
        text: qsTrId("Add Image")
        onClicked: menu.openAt(face)

        background: Rectangle {
            radius: width / 2
            color: Theme.sunk

            Icon { anchors.centerIn: parent; name: "user"; size: 50; color: Theme.soft }
            Avatar { visible: !root.isEmpty; anchors.fill: parent; color: Theme.sunk; name: " "; picture: Files.urlOf(root.value ?? "") }
            HoverFace { control: face; anchors.fill: parent; radius: width / 2 }
            FocusRing { control: face; radius: width / 2 }
        }
    }
    Menu {
        id: menu

        entries: {
            const entries = [{ text: qsTrId("Upload new image"), icon: "image", choose: () => files.open() }]
            if (!root.isEmpty)
                entries.push({ text: qsTrId("Remove Image"), icon: "trash", choose: () => Messages.askForDeletion(() => root.editor.setPicture(root.key, "")) })
            return entries
        }
    }
    FileDialog {
        id: files

        nameFilters: [qsTrId("pictures") + " (*.png *.jpg *.jpeg *.svg *.webp)"]
        onAccepted: root.editor.setPicture(root.key, selectedFile)
    }
}
