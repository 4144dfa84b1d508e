import QtQuick
import Talvoro.Ui

/// A phone number or an email address. One that stays empty isn't saved.
FormRow {
    id: root

    readonly property var phone: /^[0-9+\-\s]+$/
    readonly property bool isEmail: type.value === "EMAIL"

    fieldWidth: 220
    onIsEmailChanged: {
        if (!root.isEmail || !root.phone.test(contact.value ?? ""))
            return
        root.editor.set(contact.path, "")
        contact.touched = false
    }

    FormChoice { id: type; key: "type"; title: qsTrId("type"); options: [{ text: qsTrId("PHONE"), value: "PHONE" }, { text: qsTrId("EMAIL"), value: "EMAIL" }] }
    FormText {
        id: contact

        key: "value"
        title: root.isEmail ? qsTrId("Email Address") : qsTrId("phone number")
        leftToRight: true
        problem: isEmpty ? "" : root.isEmail ? (MailAddresses.isValid(value.trim()) ? "" : qsTrId("invalid_email_format")) : root.phone.test(value) ? "" : qsTrId("invalid_phone_format")
    }
}
