pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Dialogs
import Talvoro.Ui

/// Several pictures in a strip, with a tile that adds some from files. Bind `pictures`, their files, and follow `edited`.
Item {
    id: root

    property var pictures: []
    property int tileSize: 100
    signal edited(pictures: var)

    function scroll(steps: int) { strip.contentX = Math.max(strip.originX, Math.min(strip.originX + strip.contentWidth - strip.width, strip.contentX + 150 * steps)) }

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 400
    implicitHeight: tileSize

    ButtonBase {
        id: add

        anchors { left: parent.left; top: parent.top }
        implicitWidth: root.tileSize
        implicitHeight: root.tileSize
        text: qsTrId("Add Image")
        onClicked: Files.choose(files)

        background: Rectangle {
            radius: Theme.cardRadius
            color: Theme.sunk

            HoverFace { control: add; anchors.fill: parent; radius: parent.radius }
            FocusRing { control: add; gap: -2 }
        }
        contentItem: Item {
            Column {
                anchors.centerIn: parent
                width: parent.width - 8
                spacing: 4

                Icon { anchors.horizontalCenter: parent.horizontalCenter; size: 28; name: "images"; color: Theme.primary }
                Label { width: parent.width; horizontalAlignment: Text.AlignHCenter; wrapMode: Text.Wrap; text: add.text; Accessible.ignored: true }
            }
        }
    }
    ListView {
        id: strip

        anchors { left: add.right; leftMargin: 8; right: parent.right; top: parent.top; bottom: parent.bottom }
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        spacing: 8
        model: root.pictures
        delegate: Rectangle {
            id: tile

            required property int index
            required property string modelData

            width: root.tileSize
            height: root.tileSize
            radius: Theme.cardRadius
            color: Theme.sheet // as white as the grounds of many pictures
            border { width: 1; color: Theme.rule }

            Image {
                id: picture

                anchors { fill: parent; margins: 4 }
                source: Files.urlOf(tile.modelData)
                sourceSize { width: 2 * root.tileSize; height: 2 * root.tileSize }
                fillMode: Image.PreserveAspectFit
                asynchronous: true
            }
            Column {
                visible: picture.status === Image.Error
                anchors.centerIn: parent
                width: parent.width - 8

                Icon { anchors.horizontalCenter: parent.horizontalCenter; size: 28; name: "image-broken"; color: Theme.bad }
                Label { width: parent.width; horizontalAlignment: Text.AlignHCenter; wrapMode: Text.Wrap; text: qsTrId("image_loading_error"); font.pixelSize: Theme.hintSize; color: Theme.soft }
            }
            IconButton {
                visible: root.enabled
                anchors { right: parent.right; top: parent.top; margins: 4 }
                size: 28
                fill: Theme.sheet
                icon { name: "x"; width: 16; color: Theme.bad }
                text: qsTrId("Remove Image")
                onClicked: Messages.ask(qsTrId("remove the picture?"), "trash", () => root.edited(root.pictures.filter(other => other !== tile.modelData)))
            }
        }

        Behavior on contentX { enabled: !strip.moving; NumberAnimation { duration: 300; easing.type: Easing.InOutQuad } }
    }
    component Step: IconButton {
        anchors.verticalCenter: strip.verticalCenter
        size: 32
        fill: Theme.sheet
        focusPolicy: Qt.NoFocus
    }
    Step { visible: !strip.atXBeginning; anchors.left: strip.left; icon.name: LayoutMirroring.enabled ? "caret-right" : "caret-left"; text: qsTrId("back"); onClicked: root.scroll(LayoutMirroring.enabled ? 1 : -1) }
    Step { visible: !strip.atXEnd; anchors.right: strip.right; icon.name: LayoutMirroring.enabled ? "caret-left" : "caret-right"; text: qsTrId("next"); onClicked: root.scroll(LayoutMirroring.enabled ? -1 : 1) }

    FileDialog {
        id: files

        fileMode: FileDialog.OpenFiles
        nameFilters: [qsTrId("pictures") + " (*.png *.jpg *.jpeg *.svg *.webp)"]
        onAccepted: root.edited(root.pictures.concat(Array.from(selectedFiles).map(file => Files.pathOf(file)).filter(file => !root.pictures.includes(file))))
    }
}
