import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A message that leaves by itself. A veil over its colour makes white text readable; the bare colour is the time left.
Popup {
    id: root

    required property int messageId
    required property int place
    required property int kind
    required property string message
    required property string footerText
    required property string footerIcon

    readonly property color tone: kind === Messages.Error ? Theme.messageError : kind === Messages.Info ? Theme.messageInfo : Theme.messageSuccess
    readonly property bool hasFooter: footerText !== ""

    /// Where there is room, beside the buttons that a list has in that corner. What it covers still gets the clicks beside its text.
    readonly property int fromEdge: windowWidth >= Theme.desktopWidth ? 232 : 16

    x: Theme.appScale * (mirrored ? fromEdge : windowWidth - fromEdge - width)
    y: Theme.appScale * (Messages.top + 166 * place)
    z: 1 // above dialogs: a failed save is said while its form is open
    width: Math.min(350, windowWidth - 32)
    height: Math.min(160, Math.max(88, label.implicitHeight + 48) + (hasFooter ? 48 : 0))
    focus: false
    closePolicy: T.Popup.NoAutoClose
    visible: true

    background: Item {
        Shadow {}
        Rectangle { anchors.fill: parent; radius: Theme.messageRadius; color: root.hasFooter ? Theme.sheet : root.tone }
    }
    Component.onCompleted: contentItem.parent.containmentMask = face.containmentMask

    contentItem: Item {
        Accessible.role: Accessible.AlertMessage
        Accessible.name: root.message
        Accessible.onPressAction: Messages.tap(root.messageId)

        T.AbstractButton {
            id: face

            width: parent.width
            height: parent.height - (root.hasFooter ? 48 : 0)
            clip: true
            containmentMask: QtObject {
                function contains(point: point): bool {
                    return Array.of(label, closing, footer).some(part => part.visible && part.contains(part.mapFromItem(face, point)))
                }
            }
            focusPolicy: Qt.NoFocus
            Accessible.ignored: true // the message is said once
            onClicked: Messages.tap(root.messageId)

            Rectangle { anchors { fill: parent; bottomMargin: root.hasFooter ? -12 : 0 } radius: Theme.messageRadius; color: root.tone }
            Rectangle { anchors { fill: parent; bottomMargin: root.hasFooter ? -12 : 0 } radius: Theme.messageRadius; color: "black"; opacity: 0.34 }
            Icon {
                anchors { left: parent.left; leftMargin: -10; top: parent.top; topMargin: -8 }
                size: 120
                name: root.kind === Messages.Success ? "check-circle" : "warning-circle"
                color: "black"
                opacity: 0.12
            }
            Paragraph {
                id: label

                anchors { left: parent.left; right: parent.right; leftMargin: Theme.rowHeight; rightMargin: Theme.rowHeight; verticalCenter: parent.verticalCenter }
                text: root.message
                color: "white"
                font.weight: Font.Bold
                maximumLineCount: root.hasFooter ? 3 : 5
                horizontalAlignment: Text.AlignHCenter
                Accessible.ignored: true
            }
            Rectangle {
                anchors { left: parent.left; bottom: parent.bottom; leftMargin: 12; bottomMargin: root.hasFooter ? 0 : 6 }
                height: 3
                radius: 1.5
                color: root.tone

                NumberAnimation on width { from: root.width - 24; to: 0; duration: Messages.duration }
            }
        }
        Item { // on the right in every language
            anchors.fill: parent
            LayoutMirroring.enabled: false
            LayoutMirroring.childrenInherit: true

            IconButton {
                id: closing

                anchors { right: parent.right; top: parent.top }
                size: Theme.rowHeight
                focusPolicy: Qt.NoFocus
                icon { name: "x"; color: "white" }
                iconStyle: "bold"
                text: qsTrId("close")
                onClicked: Messages.close(root.messageId)

                background: Item {
                    Rectangle { anchors.centerIn: parent; width: 28; height: 28; radius: 14; color: Qt.rgba(0, 0, 0, 50 / 255) }
                }
            }
        }
        Button {
            id: footer

            visible: root.hasFooter
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: Theme.rowHeight
            kind: Button.Quiet
            focusPolicy: Qt.NoFocus
            icon.name: root.footerIcon
            text: root.footerText
            textColor: Theme.primary
            font.weight: Font.Bold
            onClicked: Messages.useFooter(root.messageId)
        }
    }
}
