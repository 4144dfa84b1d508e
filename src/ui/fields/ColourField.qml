import QtQuick
import Talvoro.Ui

/// A colour, chosen in a dialog. Without one it is black. Bind `value`, a number as records have it (ARGB), and follow `edited`.
ButtonBase {
    id: root

    property var value: null
    signal edited(value: real)

    readonly property real black: 0xFF000000
    readonly property bool chosen: value !== null && value !== undefined && value !== black

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 240
    implicitHeight: Theme.rowHeight
    text: qsTrId("Change Color")
    onClicked: Forms.show("Ui/ColourDialog", { value: root.value || root.black }, value => root.edited(value))

    background: Rectangle {
        radius: Theme.controlRadius
        color: Theme.sheet
        border { width: 1; color: Theme.edge }

        HoverFace { control: root; anchors.fill: parent; radius: parent.radius }
        FocusRing { control: root }
    }
    contentItem: Item {
        Rectangle {
            id: swatch

            anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter }
            width: 24
            height: 24
            radius: Theme.controlRadius
            color: Colours.fromNumber(root.value || root.black)
            border { width: 1; color: Theme.rule }
        }
        Label {
            anchors { left: swatch.right; leftMargin: 12; right: reset.left; verticalCenter: parent.verticalCenter }
            text: root.text
            font.pixelSize: Theme.textSize
            Accessible.ignored: true
        }
        IconButton {
            id: reset

            visible: root.chosen
            anchors { right: parent.right; rightMargin: 4; verticalCenter: parent.verticalCenter }
            icon { name: "trash"; color: Theme.bad }
            text: qsTrId("Reset Color?")
            onClicked: Messages.ask({ text: qsTrId("Reset Color?"), detail: qsTrId("Are you sure you want to reset the color to default (black)?"), no: qsTrId("cancel") },
                                    () => root.edited(root.black))
        }
    }
}
