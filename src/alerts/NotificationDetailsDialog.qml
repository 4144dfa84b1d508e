pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// All that a notification says, and what can be done about it.
Dialog {
    id: root

    required property var notification
    readonly property var actions: notification.actions ?? []
    readonly property var times: [
        { name: qsTrId("Created:"), time: notification.createdAt }, { name: qsTrId("Read:"), time: notification.read }, { name: qsTrId("Seen:"), time: notification.seen }
    ].filter(entry => entry.time)

    /// A link must not start anything but the browser.
    function isWebAddress(url: var): bool { return /^https?:\/\//i.test(url ?? "") }
    function isOffered(action: var): bool { return action.type === "openURL" ? root.isWebAddress(action.payload.url) : Navigation.canOpenRoute(action.payload.route ?? "") }
    function run(action: var) {
        if (action.type === "openURL") {
            if (!Qt.openUrlExternally(action.payload.url))
                Messages.showErrorToast(Translator.filled(qsTrId("This link can't be opened: {url}"), { url: action.payload.url }))
            return
        }
        Forms.leave(() => { // this may lie above a form
            Forms.closeAll()
            Navigation.openRoute(action.payload.route)
        })
    }

    width: Math.min(500, windowWidth - 32)
    height: Math.min(600, windowHeight - 32, contentItem.implicitHeight)
    first: closing

    contentItem: FocusScope {
        implicitHeight: content.height + 40
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.notification.title

        ScrollArea {
            anchors.fill: parent
            contentHeight: content.height + 40

            Column {
                id: content

                anchors { left: parent.left; right: parent.right; top: parent.top; margins: 20 }
                spacing: 16

                Item {
                    width: parent.width
                    height: Math.max(closing.height, title.height)

                    Paragraph { id: title; anchors { left: parent.left; right: closing.left; rightMargin: 12; verticalCenter: parent.verticalCenter } text: root.notification.title; font { pixelSize: Theme.titleSize; weight: Font.Bold } }
                    IconButton { id: closing; anchors { right: parent.right; top: parent.top } icon { name: "x"; color: Theme.bad } text: qsTrId("close"); onClicked: root.close() }
                }
                Paragraph { visible: text !== ""; width: parent.width; text: root.notification.body ?? "" }
                Column {
                    width: parent.width
                    spacing: 8

                    Repeater {
                        model: root.times
                        delegate: Item {
                            id: entry

                            required property var modelData

                            width: parent.width
                            height: 20

                            Label { id: name; anchors.left: parent.left; width: 100; height: 20; text: entry.modelData.name; color: Theme.soft }
                            Label { anchors { left: name.right; right: parent.right } height: 20; text: Session.lists.notifications.relativeTime(entry.modelData.time); font.weight: Font.Medium }
                        }
                    }
                }
                Column {
                    visible: root.actions.length > 0
                    width: parent.width
                    spacing: 8

                    Label { anchors.left: parent.left; text: qsTrId("Actions:"); font { pixelSize: Theme.textSize; weight: Font.Bold } }
                    Repeater {
                        model: root.actions
                        delegate: Button {
                            required property var modelData

                            width: parent.width
                            text: qsTrId(modelData.title)
                            enabled: root.isOffered(modelData)
                            onClicked: root.run(modelData)
                        }
                    }
                }
            }
        }
    }
}
