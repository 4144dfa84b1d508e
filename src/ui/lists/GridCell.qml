import QtQuick

/// A square of a grid of records: its picture, small marks for what is switched on, and its name.
ViewRow {
    id: root

    property string warning          ///< why the record is not in use, in a word
    property alias marks: marks.data
    property alias below: below.data ///< under the name of a cell without an icon

    readonly property bool narrow: height < 160   ///< no room for the marks
    readonly property bool plain: icon.name === "" ///< nothing but the name, in the middle

    font { pixelSize: Theme.textSize; weight: Font.Bold }
    icon.color: warning !== "" ? Theme.soft : Theme.primary
    Accessible.description: warning

    background: Rectangle {
        radius: Theme.cardRadius
        color: root.selected && root.plain ? Theme.primary : root.hovered ? Theme.tint : Theme.sunk
        border { width: root.selected ? 2 : 0; color: Theme.primary }

        Behavior on color { enabled: root.visible; ColorAnimation { duration: Theme.calm } } // not from the record that was here before
        FocusRing { control: root; visible: root.reachedByKeys; gap: -6; radius: Theme.controlRadius; border.color: root.selected && root.plain ? Theme.primaryInk : Theme.primary } // inside, because cells stand close together
    }
    contentItem: Item {
        Icon {
            visible: !root.plain
            anchors { horizontalCenter: parent.horizontalCenter; bottom: marks.visible ? marks.top : foot.top; bottomMargin: parent.height * 0.09 }
            size: root.narrow ? 40 : 56
            style: "duotone"
            name: root.icon.name
            color: root.icon.color
        }
        Row { id: marks; visible: !root.narrow; anchors { horizontalCenter: parent.horizontalCenter; bottom: foot.top; bottomMargin: 14 } height: 20; spacing: 18 }
        Rectangle {
            id: badge

            readonly property color tone: root.selected && root.plain ? Theme.primaryInk : Theme.warn

            visible: root.warning !== ""
            anchors { top: parent.top; left: parent.left; margins: 10 }
            width: warningLabel.width + 16
            height: 24
            radius: 12
            color: "transparent"
            border { width: 1; color: badge.tone }

            Label { id: warningLabel; anchors.centerIn: parent; text: root.warning; font { pixelSize: Theme.hintSize; weight: Font.Bold } color: badge.tone; Accessible.ignored: true }
        }
        Item { // clipped, because Qt 6.4 rounds all corners of a rectangle or none
            id: foot

            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: root.plain ? parent.height : Theme.rowHeight
            clip: true

            Rectangle { visible: root.selected && !root.plain; anchors { fill: parent; topMargin: -12 } radius: Theme.cardRadius; color: Theme.primary }
            Label {
                id: label

                anchors { fill: parent; leftMargin: 8; rightMargin: 8 }
                horizontalAlignment: Text.AlignHCenter
                text: root.text
                wrapMode: Text.Wrap
                maximumLineCount: root.plain ? 4 : 2
                font: root.font
                color: root.selected ? Theme.primaryInk : root.warning !== "" ? Theme.soft : Theme.ink
                Accessible.ignored: true
            }
            Row { id: below; anchors { horizontalCenter: parent.horizontalCenter; top: parent.verticalCenter; topMargin: label.contentHeight / 2 + 20 } }
        }
    }
}
