pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// Asks of which type a new document is to be, and answers it as it is stored. Types that are only announced are offered greyed.
Dialog {
    id: root

    readonly property var groups: DocumentTypes.groups()
    readonly property bool sideBySide: area.width >= 720

    start: area
    width: Math.min(960, windowWidth - 48)
    height: Math.min(560, windowHeight - 48)

    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: qsTrId("document type")

        Heading {
            id: heading

            anchors { left: parent.left; leftMargin: 24; right: cancel.left; rightMargin: 16; top: parent.top }
            height: 64
            text: qsTrId("document type")
        }
        Button {
            id: cancel

            anchors { right: parent.right; rightMargin: 16; verticalCenter: heading.verticalCenter }
            kind: Button.Quiet
            icon.name: "x"
            text: qsTrId("cancel")
            onClicked: root.close()
        }
        Rule { id: line; anchors { top: heading.bottom; left: parent.left; right: parent.right } }
        ScrollArea {
            id: area

            anchors { top: line.bottom; bottom: parent.bottom; left: parent.left; right: parent.right }
            contentHeight: cards.height + 32

            Grid {
                id: cards

                anchors { left: parent.left; leftMargin: 16 }
                y: 16
                columns: root.sideBySide ? root.groups.length : 1
                spacing: 12

                Repeater {
                    model: root.groups
                    delegate: Rectangle {
                        id: group

                        required property var modelData
                        readonly property color tone: Theme.dark ? Qt.lighter(modelData.color, 1.5) : modelData.color

                        width: Math.floor((area.width - 32 + cards.spacing) / cards.columns) - cards.spacing
                        height: root.sideBySide ? area.height - 32 : tiles.y + tiles.height + 8
                        radius: Theme.cardRadius
                        color: Theme.sheet
                        border { width: 1; color: Theme.rule }

                        Item { // clipped, because Qt 6.4 rounds all corners of a rectangle or none
                            anchors { left: parent.left; right: parent.right; top: parent.top; margins: 1 }
                            height: head.height - 1
                            clip: true

                            Rectangle { anchors { fill: parent; bottomMargin: -12 } radius: Theme.cardRadius - 1; color: group.tone; opacity: 0.08 }
                        }
                        Row {
                            id: head

                            anchors { left: parent.left; leftMargin: 12 }
                            height: 44
                            spacing: 8

                            Icon { anchors.verticalCenter: parent.verticalCenter; name: group.modelData.icon; size: 18; color: group.tone }
                            Label { anchors.verticalCenter: parent.verticalCenter; width: group.width - 50; text: group.modelData.title; wrapMode: Text.Wrap; font.weight: Font.Bold }
                        }
                        Column {
                            id: tiles

                            anchors { left: parent.left; right: parent.right; margins: 8; top: head.bottom }
                            spacing: 6

                            Repeater {
                                model: group.modelData.types
                                delegate: ButtonBase {
                                    id: tile

                                    required property var modelData

                                    function choose() {
                                        SoundCues.play(tile.modelData.available ? SoundCues.Info : SoundCues.Warning)
                                        if (tile.modelData.available)
                                            root.answer(tile.modelData.type)
                                    }

                                    width: tiles.width
                                    height: Theme.controlHeight
                                    text: modelData.title
                                    Accessible.description: modelData.available ? "" : qsTrId("soon")
                                    onClicked: tile.choose()

                                    background: Rectangle {
                                        radius: Theme.controlRadius
                                        color: tile.modelData.available ? Theme.sheet : Theme.sunk
                                        border { width: 1; color: Theme.rule }

                                        HoverFace { control: tile; anchors.fill: parent; radius: parent.radius }
                                        FocusRing { control: tile; gap: -2 }
                                    }
                                    contentItem: Item {
                                        Icon { id: picture; anchors { left: parent.left; leftMargin: 10; verticalCenter: parent.verticalCenter } name: tile.modelData.icon; size: 18; color: tile.modelData.available ? group.tone : Theme.soft }
                                        Label {
                                            anchors { left: picture.right; leftMargin: 10; right: soon.visible ? soon.left : parent.right; rightMargin: 6; verticalCenter: parent.verticalCenter }
                                            text: tile.text
                                            wrapMode: Text.Wrap
                                            color: tile.modelData.available ? Theme.ink : Theme.soft
                                            Accessible.ignored: true
                                        }
                                        SoonBadge { id: soon; visible: !tile.modelData.available; anchors { right: parent.right; rightMargin: 8; verticalCenter: parent.verticalCenter } }
                                    }
                                }
                            }
                        }
                    }
                }
            }
        }
    }
}
