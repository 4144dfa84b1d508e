import QtQuick
import Talvoro.Lists
import Talvoro.Mail
import Talvoro.Ui

/// The server that takes the shop's mails, and the user that it knows the shop by.
DialogFrame {
    id: root

    readonly property var values: editor.values
    readonly property bool passwordKnown: Mailer.knowsPassword(values)

    title: qsTrId("mail server")
    iconName: "envelope-simple"
    acceptEnabled: editor.valid
    busy: Mailer.busy
    unsaved: editor.changed
    onAccepted: Mailer.save(root.values)
    buttons: Button {
        text: qsTrId("send a test mail")
        icon.name: "paper-plane-tilt"
        enabled: root.acceptEnabled && !root.busy
        implicitHeight: Theme.rowHeight
        onClicked: Mailer.sendTestMail(root.values)
    }

    editor: RecordEditor { preset: Mailer.account }

    FormText { key: "host"; title: qsTrId("mail server address"); mandatory: true }
    FormNumber { key: "port"; title: qsTrId("mail server port"); mandatory: true }
    FormText { key: "user"; title: qsTrId("username"); mandatory: true }
    FormField {
        id: password

        key: "password"
        title: qsTrId("password")
        mandatory: !root.passwordKnown

        TextField { password: true; hint: root.passwordKnown ? qsTrId("unchanged") : ""; text: password.value ?? ""; error: password.error; onTextEdited: password.edit(text) }
    }
    FormText { key: "senderName"; title: qsTrId("sender's name") }
    FormText {
        key: "address"
        title: qsTrId("sender's address")
        problem: MailAddresses.isValid((isEmpty ? root.values.user ?? "" : value).trim()) ? "" : qsTrId("invalid_email_format")
    }

    Connections {
        target: Mailer

        function onSaved() { root.close() }
    }
}
