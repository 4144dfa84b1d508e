pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// Asks by which way a document is to be sent, and answers its name: "email".
DialogFrame {
    id: root

    title: qsTrId("Send Document")
    iconName: "paper-plane-tilt"
    acceptOffered: false

    Section {
        wide: true

        Column {
            width: (parent as SectionSlot).width

            Repeater {
                model: [{ name: "email", icon: "envelope-simple" }, { name: "whatsapp", icon: "whatsapp-logo" }, { name: "telegram", icon: "telegram-logo" }]

                ListRow {
                    id: channel

                    required property var modelData
                    readonly property bool isThere: modelData.name === "email"

                    width: parent?.width ?? 0
                    icon { name: modelData.icon; color: isThere ? Theme.primary : Theme.soft }
                    text: qsTrId(modelData.name)
                    enabled: isThere
                    ruled: modelData.name !== "telegram"
                    onClicked: root.answer(modelData.name)
                    tail: SoonBadge { visible: !channel.isThere }
                }
            }
        }
    }
}
