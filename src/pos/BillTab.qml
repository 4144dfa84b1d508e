pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Documents
import Talvoro.Ui

/// The tab of an open bill. That of the current one is a piece with its sheet, and has the buttons. A double click edits what it says,
/// and so does Enter on the current one.
T.TabButton {
    id: root

    required property OpenDocument document
    /// With the name on one line, or a long one on two.
    readonly property real wholeWidth: Math.ceil(whole.advanceWidth <= 120 ? whole.advanceWidth : Math.max(120, whole.advanceWidth / 2 + 24)) + 20 + (mark.visible ? 28 : 0) + tools.width
    signal editClicked()
    signal closeClicked()

    implicitHeight: Theme.rowHeight
    text: Translator.locale ? document.displayTitle : "" // mostly a word of that language
    font { pixelSize: Theme.controlSize; weight: checked ? Font.Bold : Font.Normal }
    focusPolicy: checked || activeFocus ? Qt.StrongFocus : Qt.ClickFocus // Tab stops once in the strip
    hoverEnabled: true
    clip: true
    Accessible.name: text
    Keys.forwardTo: checked ? [] : [pressing]
    Keys.onReturnPressed: root.editClicked()
    Keys.onEnterPressed: root.editClicked()
    Keys.onDeletePressed: root.closeClicked()
    onDoubleClicked: root.editClicked()

    PressOnEnter { id: pressing; button: root }
    TextMetrics { id: whole; font: root.font; text: root.text }
    Instantiator {
        active: root.hovered && label.truncated
        delegate: ToolTip { parent: root; text: root.text; visible: true }
    }

    background: Item {
        Sheet { visible: root.checked; anchors { fill: parent; bottomMargin: -radius } }
        HoverFace { control: root; visible: !root.checked; anchors { fill: parent; topMargin: 4; bottomMargin: 4 } radius: Theme.controlRadius }
        FocusRing { control: root; gap: -6 }
    }
    contentItem: Item {
        Icon { id: mark; visible: root.document.type === "SaleReturn"; anchors { left: parent.left; leftMargin: 8; verticalCenter: label.verticalCenter } name: root.mirrored ? "arrow-u-up-right" : "arrow-u-up-left"; color: Theme.warn }
        Label {
            id: label

            anchors { left: mark.visible ? mark.right : parent.left; leftMargin: 8; right: tools.left; rightMargin: root.checked ? 0 : 8; verticalCenter: parent.verticalCenter; verticalCenterOffset: root.checked ? -2 : 0 }
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            maximumLineCount: 2
            text: root.text
            font: root.font
            color: root.checked ? Theme.ink : Theme.soft
            Accessible.ignored: true
        }
        DoubleRule {
            visible: root.checked
            anchors { top: label.bottom; topMargin: label.lineCount > 1 ? 1 : 5; horizontalCenter: label.horizontalCenter }
            width: label.contentWidth
            color: Theme.primary
        }
        Row {
            id: tools

            anchors { right: parent.right; verticalCenter: parent.verticalCenter }

            visible: root.checked
            width: visible ? implicitWidth : 0

            component Tool: IconButton { size: Theme.rowHeight; width: 40; focusPolicy: Qt.NoFocus; icon { width: 18; color: Theme.soft } }

            Tool { visible: !root.document.locked; enabled: root.document.editable; icon.name: "pencil-simple"; text: qsTrId("edit"); onClicked: root.editClicked() }
            Tool { icon.name: "x"; text: qsTrId("close"); onClicked: root.closeClicked() }
        }
    }
}
