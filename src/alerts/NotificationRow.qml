import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// A notification in the list: whether it was read, what it says, and how much can be done about it.
RecordRow {
    id: root

    readonly property bool unread: !model.read
    readonly property int actionCount: model.actions?.length ?? 0

    implicitHeight: content.height + topPadding + bottomPadding
    topInset: 4
    bottomInset: 4
    leftInset: 8
    rightInset: 8
    topPadding: topInset + 12
    bottomPadding: bottomInset + 12
    leftPadding: 24
    rightPadding: 24
    Accessible.description: state.text

    function timeText(): string { return model.createdAt ? Dates.formatDateTime(model.createdAt, Translator.locale, "E yyyy/MM/dd a HH:mm") : "" }

    background: CardFace { control: root; selected: root.selected; reachedByKeys: root.reachedByKeys; marked: root.unread }
    contentItem: Item {
        Column {
            id: content

            width: parent.width
            spacing: 12

            Item {
                width: parent.width
                height: Math.max(40, words.height)

                Rectangle {
                    id: box

                    anchors { left: parent.left; verticalCenter: parent.verticalCenter }
                    width: 40
                    height: 40
                    radius: Theme.controlRadius
                    color: Theme.sheet
                    border { width: 1; color: Theme.rule }

                    Icon { anchors.centerIn: parent; name: root.unread ? "bell-ringing" : "bell"; style: root.unread ? "fill" : "regular"; color: root.unread ? Theme.accent : Theme.soft }
                }
                Column {
                    id: words

                    anchors { left: box.right; leftMargin: 12; right: mark.left; rightMargin: 12; verticalCenter: parent.verticalCenter }
                    spacing: 4

                    Label { width: parent.width; text: root.text; wrapMode: Text.Wrap; maximumLineCount: 2; font { pixelSize: Theme.textSize; weight: root.unread ? Font.Bold : Font.DemiBold } Accessible.ignored: true }
                    Label { id: state; anchors.left: parent.left; text: (root.unread ? qsTrId("new notification") : qsTrId("read notification")) + "   " + root.timeText(); font.weight: Font.Medium; color: root.unread ? Theme.primary : Theme.soft; Accessible.ignored: true }
                }
                Item {
                    id: mark

                    anchors { right: more.left; rightMargin: 8; verticalCenter: parent.verticalCenter }
                    width: 24
                    height: 24

                    Icon { visible: root.selected; size: 24; name: "check-circle"; style: "fill"; color: Theme.primary }
                    Rectangle { visible: root.unread && !root.selected; anchors.centerIn: parent; width: 12; height: 12; radius: 6; color: Theme.primary }
                }
                MenuButton {
                    id: more

                    function entries(): var {
                        const entries = [{ text: qsTrId("View Details"), icon: "eye", choose: () => root.rows.open(root.index) }]
                        if (Session.lists.notifications.canDelete)
                            entries.push({ text: qsTrId("delete"), icon: "trash", choose: () => Session.lists.notifications.planRemoval([root.model.id]) })
                        return entries
                    }

                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                }
            }
            Rule { visible: body.visible; width: parent.width }
            Label { id: body; visible: text !== ""; anchors.left: parent.left; width: parent.width * 0.6; text: root.model.body ?? ""; wrapMode: Text.Wrap; maximumLineCount: 3; lineHeight: 1.3 }
            Row {
                visible: root.actionCount > 0
                anchors.right: parent.right
                spacing: 6

                Icon { name: "hand-tap"; color: Theme.primary }
                Label { height: 20; text: qsTrId("actions offered", root.actionCount); font.weight: Font.Bold; color: Theme.primary }
            }
        }
    }
}
