import QtQuick
import Talvoro.Ui

/// A large button beside the bill. The tall ones are found without looking.
ButtonBase {
    id: root

    enum Kind { Plain, New, Pay, PayBack } // the last one's money leaves the shop
    property int kind: PayButton.Plain
    property bool tall: false
    property string keyName ///< the key that does the same

    readonly property bool large: tall && height > 150
    readonly property bool solid: kind === PayButton.Pay || kind === PayButton.PayBack
    readonly property color textColor: kind === PayButton.Pay ? "white" : kind === PayButton.PayBack ? Theme.primaryInk : kind === PayButton.New ? Theme.primary : Theme.ink

    focusPolicy: Qt.TabFocus // a click leaves it where codes are typed
    icon.color: kind === PayButton.Plain ? Theme.primary : textColor
    Accessible.description: keyName

    Shortcut { sequence: root.keyName; enabled: root.visible && root.keyName !== ""; autoRepeat: false; onActivated: root.clicked() }

    background: Rectangle {
        radius: Theme.cardRadius
        color: root.kind === PayButton.Pay ? Theme.pay : root.kind === PayButton.PayBack ? Theme.warn : root.kind === PayButton.New ? Theme.tint : Theme.sheet
        border { width: root.kind === PayButton.Plain ? 1 : 0; color: Theme.rule }

        HoverFace { control: root; anchors.fill: parent; radius: parent.radius; color: root.solid ? "black" : Theme.primary }
        FocusRing { control: root; radius: Theme.cardRadius + gap + 2 }
    }
    contentItem: Item {
        Grid { // beside the name, in a tall one above it
            id: content

            anchors { left: parent.left; right: parent.right; leftMargin: root.tall ? 8 : 16; rightMargin: 8; verticalCenter: parent.verticalCenter }
            columns: root.tall ? 1 : 2
            spacing: 8
            horizontalItemAlignment: Grid.AlignHCenter
            verticalItemAlignment: Grid.AlignVCenter

            Icon {
                id: icon

                name: root.icon.name
                style: !root.tall ? "regular" : root.solid ? "duotone" : "bold"
                size: !root.tall ? 24 : root.large ? 40 : 32
                color: root.icon.color
            }
            Label {
                width: content.width - (root.tall ? 0 : icon.width + content.spacing)
                horizontalAlignment: root.tall ? Text.AlignHCenter : Text.AlignLeft
                text: root.text
                wrapMode: Text.Wrap
                maximumLineCount: 2
                font { pixelSize: !root.tall ? Theme.textSize : root.large ? Theme.figureSize : Theme.titleSize; weight: Font.Bold }
                color: root.textColor
                Accessible.ignored: true
            }
        }
        Label {
            visible: root.tall && root.keyName !== ""
            anchors { right: parent.right; bottom: parent.bottom; margins: 8 }
            text: root.keyName
            font.pixelSize: Theme.hintSize
            color: root.textColor
            Accessible.ignored: true
        }
    }
}
