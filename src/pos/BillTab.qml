import QtQuick
import QtQuick.Templates as T
import Talvoro.Documents
import Talvoro.Ui

/// The tab of an open bill. That of the current one is a piece with its sheet.
T.TabButton {
    id: root

    required property OpenDocument document
    readonly property bool roomy: width >= 200
    signal editClicked()
    signal closeClicked()

    implicitHeight: Theme.rowHeight
    text: document.displayTitle
    font { pixelSize: Theme.controlSize; weight: checked ? Font.Bold : Font.Normal }
    focusPolicy: checked || activeFocus ? Qt.StrongFocus : Qt.ClickFocus // Tab stops once in the strip
    hoverEnabled: true
    clip: true
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }
    Keys.onDeletePressed: root.closeClicked()
    onDoubleClicked: root.editClicked()

    background: Item {
        Sheet { visible: root.checked; anchors { fill: parent; bottomMargin: -radius } }
        HoverFace { control: root; visible: !root.checked; anchors { fill: parent; topMargin: 4; bottomMargin: 4 } radius: Theme.controlRadius }
        FocusRing { control: root; gap: -6 }
    }
    contentItem: Item {
        Label {
            id: label

            anchors { left: parent.left; leftMargin: 8; right: tools.left; verticalCenter: parent.verticalCenter; verticalCenterOffset: root.checked ? -2 : 0 }
            horizontalAlignment: Text.AlignHCenter
            text: root.text
            font: root.font
            color: root.checked ? Theme.ink : Theme.soft
            Accessible.ignored: true
        }
        DoubleRule {
            visible: root.checked
            anchors { top: label.bottom; topMargin: 5; horizontalCenter: label.horizontalCenter }
            width: Math.min(label.width, label.implicitWidth)
            color: Theme.primary
        }
        Row {
            id: tools

            anchors { right: parent.right; rightMargin: 4; verticalCenter: parent.verticalCenter }

            component Tool: IconButton { focusPolicy: Qt.NoFocus; icon { width: 18; color: Theme.soft } }

            Tool { size: root.roomy ? 40 : 32; visible: root.checked || root.roomy; icon.name: "pencil-simple"; text: qsTrId("edit"); onClicked: root.editClicked() }
            Tool { size: root.roomy ? 40 : 32; icon.name: "x"; text: qsTrId("close"); onClicked: root.closeClicked() }
        }
    }
}
