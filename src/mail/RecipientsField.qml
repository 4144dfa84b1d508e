pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// Who gets a report: the addresses as chips. What is to go to telephones is kept until the program can do that.
Column {
    id: root

    property var recipients: [] ///< objects with `type` and `value`
    signal edited(recipients: var)

    readonly property var addresses: recipients.filter(recipient => recipient.type === "email").map(recipient => recipient.value)
    readonly property var others: recipients.filter(recipient => recipient.type !== "email")

    width: (parent as SectionSlot)?.width ?? implicitWidth
    spacing: 4

    TagField {
        width: root.width
        hint: qsTrId("add recipients")
        tags: root.addresses
        error: root.addresses.every(address => MailAddresses.isValid(address)) ? "" : qsTrId("invalid_email_format")
        onEdited: tags => root.edited(tags.map(address => ({ type: "email", value: address })).concat(root.others))
    }
    Flow {
        width: root.width
        spacing: 16

        Repeater {
            model: ["whatsapp", "telegram"]

            Row {
                id: channel

                required property string modelData
                readonly property string values: root.others.filter(recipient => recipient.type === modelData).map(recipient => recipient.value).join(", ")

                height: 28
                spacing: 8

                Icon { anchors.verticalCenter: parent.verticalCenter; name: channel.modelData + "-logo"; color: Theme.soft }
                Label { anchors.verticalCenter: parent.verticalCenter; text: qsTrId(channel.modelData) + (channel.values === "" ? "" : ": " + Translator.isolated(channel.values)); color: Theme.soft }
                SoonBadge { anchors.verticalCenter: parent.verticalCenter }
                IconButton {
                    visible: channel.values !== ""
                    size: 28
                    icon { name: "x"; width: 16; color: Theme.soft }
                    text: qsTrId("delete")
                    onClicked: root.edited(root.recipients.filter(recipient => recipient.type !== channel.modelData))
                }
            }
        }
    }
}
