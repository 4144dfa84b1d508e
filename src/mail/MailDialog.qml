pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// Asks where a document is mailed to, and with which words. It answers an object with `address` and `body`.
DialogFrame {
    id: root

    property var addresses: [] ///< that are known, to choose from

    readonly property string wrong: address.text.trim() === "" || MailAddresses.isValid(address.text.trim()) ? "" : qsTrId("invalid_email_format")

    title: qsTrId("Send Report via Email")
    iconName: "envelope-simple"
    acceptText: qsTrId("send")
    acceptIcon: "paper-plane-tilt"
    acceptEnabled: address.text.trim() !== "" && wrong === ""
    onAccepted: root.answer({ address: address.text.trim(), body: body.text })
    first: address

    Section {
        title: qsTrId("Email Address")
        wide: true

        TextField {
            id: address

            hint: qsTrId("Enter email")
            inputMethodHints: Qt.ImhEmailCharactersOnly
            error: activeFocus ? "" : root.wrong
        }
        footer: Column {
            visible: root.addresses.length > 0
            anchors { left: parent.left; right: parent.right }
            topPadding: 12

            Label { text: qsTrId("Or select from client emails:"); font.pixelSize: Theme.hintSize; color: Theme.soft; bottomPadding: 4 }
            Repeater {
                model: root.addresses

                ListRow {
                    required property string modelData

                    width: parent?.width ?? 0
                    icon.name: "envelope-simple"
                    text: modelData
                    selected: address.text === modelData
                    onClicked: {
                        address.text = modelData
                        root.leadToAccept()
                    }
                }
            }
        }
    }
    Section {
        title: qsTrId("Email Body")
        wide: true

        TextArea { id: body; minimumLines: 3; maximumLines: 5; text: qsTrId("automated_report_email_body") }
    }
}
