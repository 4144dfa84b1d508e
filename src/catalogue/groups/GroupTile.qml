import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A group of items among their tiles, or the way back out of one.
T.ItemDelegate {
    id: root

    property string path
    property var colour: null
    property string symbol: "folder"
    property bool pictured: true  ///< else only the name
    property bool raised: false   ///< on the ground, not on a sheet
    property bool editable: false
    property bool deleted: false
    signal menuAsked(button: Item)

    font { family: Theme.fontFamily; pixelSize: Theme.textSize; weight: Font.Bold }
    padding: 2
    topInset: 2
    bottomInset: 2
    leftInset: 2
    rightInset: 2
    Accessible.role: Accessible.Button
    Accessible.name: text
    Keys.onReturnPressed: root.clicked()
    Keys.onEnterPressed: root.clicked()

    background: Rectangle {
        radius: Theme.cardRadius
        color: Theme.sheet
        border { width: 1; color: root.hovered ? Theme.primary : root.raised ? "transparent" : Theme.rule }

        Rectangle { anchors.fill: parent; radius: parent.radius; color: Theme.primary; opacity: root.down ? 0.1 : root.hovered ? 0.05 : 0 }
        FocusRing { control: root; gap: -4; radius: Theme.cardRadius - 2 }
    }
    contentItem: Item {
        RightClick { enabled: root.editable; onTapped: root.menuAsked(more) }
        ItemPicture {
            visible: root.pictured
            anchors { top: parent.top; bottom: title.top; left: parent.left; right: parent.right; margins: 16 }
            path: root.path
            colour: root.colour
            symbol: root.symbol
            plain: true
        }
        Label {
            id: title

            anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 8 }
            height: root.pictured ? 48 : parent.height - 16
            horizontalAlignment: Text.AlignHCenter
            text: root.text
            wrapMode: Text.Wrap
            maximumLineCount: 3
            fontSizeMode: Text.Fit
            minimumPixelSize: Theme.hintSize
            font { family: root.font.family; pixelSize: root.font.pixelSize; weight: root.font.weight; strikeout: root.deleted }
            Accessible.ignored: true
        }
        IconButton {
            id: more

            visible: root.editable
            anchors { top: parent.top; right: parent.right }
            icon { name: "dots-three-vertical"; color: Theme.soft }
            text: qsTrId("View Options")
            onClicked: root.menuAsked(more)
        }
    }
}
