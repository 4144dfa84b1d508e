import QtQuick
import QtQuick.Templates as T

/// The name of a page in a strip of `Tabs`. The double rule stands under the one that is shown.
T.TabButton {
    id: root

    property bool closable: false
    signal closeClicked()

    implicitWidth: row.width + (closable ? 60 : 32)
    implicitHeight: Theme.toolbarHeight
    focusPolicy: checked || activeFocus ? Qt.StrongFocus : Qt.ClickFocus // Tab stops once in a strip
    focus: checked
    hoverEnabled: true
    font { pixelSize: Theme.controlSize; weight: Font.Bold }
    Accessible.name: text
    Keys.forwardTo: PressOnEnter { button: root }

    background: Item {
        HoverFace { control: root; anchors.fill: parent; anchors.margins: 4; radius: Theme.controlRadius }
        FocusRing { control: root; gap: -6; radius: Theme.controlRadius + 2 }
        DoubleRule {
            visible: root.checked
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: 16; rightMargin: 16 }
            color: Theme.primary
        }
    }
    contentItem: Item {
        Row {
            id: row

            anchors { centerIn: parent; horizontalCenterOffset: root.closable ? -14 : 0 }
            spacing: 8

            Icon { visible: name !== ""; size: 18; name: root.icon.name; color: root.checked ? Theme.primary : Theme.soft; anchors.verticalCenter: parent.verticalCenter }
            Label { width: Math.min(implicitWidth, 360); text: root.text; font: root.font; color: root.checked ? Theme.ink : Theme.soft; anchors.verticalCenter: parent.verticalCenter; Accessible.ignored: true }
        }
        IconButton {
            visible: root.closable
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            size: 32
            focusPolicy: Qt.NoFocus
            icon { name: "x"; width: 16; color: Theme.soft }
            text: qsTrId("close")
            onClicked: root.closeClicked()
        }
    }
    Keys.onDeletePressed: if (root.closable) root.closeClicked()
}
