import QtQuick
import Talvoro.Ui

/// A colour, chosen in a dialog. Without one it is black. Bind `value`, a number as records have it (ARGB), and follow `edited`.
ButtonBase {
    id: root

    property var value: null
    signal edited(value: real)

    readonly property real black: 0xFF000000
    readonly property color shown: Colours.fromNumber(value ?? black)
    readonly property color contrast: Colours.inkOn(shown)

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 240
    implicitHeight: 100
    text: qsTrId("Change Color")
    onClicked: Forms.show("Ui/ColourDialog", { value: root.value ?? root.black }, value => root.edited(value))

    background: Rectangle {
        radius: Theme.controlRadius
        color: root.shown
        border { width: 1; color: "#757575" }

        HoverFace { control: root; anchors.fill: parent; radius: parent.radius; color: root.contrast }
        FocusRing { control: root }
    }
    contentItem: Item {
        Column {
            anchors.centerIn: parent
            spacing: 8

            Icon { anchors.horizontalCenter: parent.horizontalCenter; size: 32; name: "palette"; color: root.contrast }
            Label { text: root.text; font.weight: Font.Bold; color: root.contrast; Accessible.ignored: true }
        }
        IconButton {
            visible: root.value !== null && root.value !== undefined && root.value !== root.black
            anchors { right: parent.right; top: parent.top; margins: 8 }
            size: 32
            fill: Qt.alpha("white", 0.24)
            icon { name: "trash"; color: root.contrast }
            text: qsTrId("Reset Color?")
            onClicked: Messages.ask({ text: qsTrId("Reset Color?"), detail: qsTrId("Are you sure you want to reset the color to default (black)?"), icon: "palette", no: qsTrId("cancel") },
                                    () => root.edited(root.black))
        }
    }
}
