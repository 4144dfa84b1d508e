import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A message that leaves by itself. It stands where the page leaves room for it, else where pages and dialogs have only their title.
/// A veil over its colour makes white text readable; the bare colour is the time left.
Popup {
    id: root

    required property Item overlay
    required property int messageId
    required property int place
    required property int kind
    required property string message
    required property string footerText
    required property string footerIcon

    readonly property color tone: kind === Messages.Error ? Theme.messageError : kind === Messages.Info ? Theme.messageInfo : Theme.messageSuccess
    readonly property Item room: Theme.pageCovered ? null : Theme.messageRoom

    parent: room ?? overlay
    x: room ? 0 : Theme.appScale * (mirrored ? 16 : windowWidth - 16 - width)
    y: room ? room.height - Theme.messageStep * (place + 1) : Theme.appScale * (Messages.top + Theme.messageStep * place)
    z: 1 // above dialogs: a failed save is said while its form is open
    margins: -1
    width: room ? room.width : Theme.messageWidth(windowWidth)
    height: Theme.messageStep - 8
    focus: false
    closePolicy: T.Popup.NoAutoClose
    visible: true

    background: Item {
        Shadow {}
        Rectangle { anchors.fill: parent; radius: Theme.messageRadius; color: root.tone }
        Rectangle { anchors.fill: parent; radius: Theme.messageRadius; color: "black"; opacity: 0.34 }
    }

    contentItem: Item {
        Accessible.role: Accessible.AlertMessage
        Accessible.name: root.message
        Accessible.onPressAction: Messages.tap(root.messageId)

        MouseArea { anchors.fill: parent; onClicked: Messages.tap(root.messageId) }
        Icon { id: mark; anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter } size: 24; name: root.kind === Messages.Success ? "check-circle" : "warning-circle"; color: "white" }
        Label {
            anchors { left: mark.right; leftMargin: 10; right: buttons.left; rightMargin: 4; top: parent.top; bottom: parent.bottom; topMargin: 2; bottomMargin: 4 }
            text: root.message
            color: "white"
            wrapMode: Text.Wrap
            fontSizeMode: Text.Fit
            minimumPixelSize: Theme.hintSize
            font { pixelSize: Theme.textSize; weight: Font.Bold }
            Accessible.ignored: true // the message is said once
        }
        Row {
            id: buttons

            anchors { right: parent.right; verticalCenter: parent.verticalCenter }

            Button {
                visible: root.footerText !== ""
                anchors.verticalCenter: parent.verticalCenter
                implicitHeight: 36
                focusPolicy: Qt.NoFocus
                icon.name: root.footerIcon
                text: root.footerText
                textColor: Theme.primary
                edgeColor: Theme.sheet
                font.weight: Font.Bold
                onClicked: Messages.useFooter(root.messageId)
            }
            IconButton {
                size: root.height
                focusPolicy: Qt.NoFocus
                icon { name: "x"; color: "white" }
                iconStyle: "bold"
                text: qsTrId("close")
                onClicked: Messages.close(root.messageId)
            }
        }
        Rectangle {
            property real remaining ///< of its time

            anchors { left: parent.left; bottom: parent.bottom; leftMargin: 12; bottomMargin: 1 }
            width: remaining * (parent.width - 24)
            height: 3
            radius: 1.5
            color: root.tone

            NumberAnimation on remaining { from: 1; to: 0; duration: Messages.duration }
        }
    }
}
