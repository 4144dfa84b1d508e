pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What can be said of a user, for the users' form and for the first run, which puts it into a page of its own:
///
///     UserFields {
///         id: fields
///         firstUser: true
///         editor: RecordEditor {
///             list: Session.lists.users
///             preset: ({ firstName: "Admin", username: "admin", isActive: true, level: 1, role: firstRole })
///         }
///     }
///     Button { onClicked: fields.submit(() => finish(fields.editor.values)) }
///
/// `values` is the user as a map, the typed password under "password" and a chosen picture where the user has it.
SectionFlow {
    id: root

    property bool firstUser: false ///< must not end up without rights, and has no password yet that could be changed

    readonly property bool isNew: (editor?.recordId ?? "") === ""
    /// Without the right to edit users one can't change what one may do.
    readonly property bool restricted: firstUser || !isNew && !Session.lists.users.canEdit
    property bool editPassword: isNew
    property bool obscurePassword: true
    /// A new user gets the typed password in any case; none leaves the stored one as it is.
    readonly property var newPassword: isNew || editPassword ? password.text : undefined

    function focusFirst() {
        if (root.firstUser) // the names are there already
            password.forceActiveFocus(Qt.TabFocusReason)
        else
            firstName.focusEditor()
    }
    /// Saves unless something is missing or wrong, and without a password only after a question.
    function submit(save: var) {
        if (!root.check())
            return
        if (root.newPassword === "")
            Messages.choose({
                text: qsTrId("save without a password?"), icon: "warning",
                answers: [{ text: qsTrId("enter a password"), icon: "key", colour: "good", harmless: true, enter: true }, { text: qsTrId("save without one"), icon: "lock-open", colour: "bad" }]
            }, answer => {
                if (answer === 0)
                    password.forceActiveFocus(Qt.TabFocusReason)
                else
                    save()
            })
        else
            save()
    }
    /// Says what is missing, and whether nothing is.
    function check(): bool {
        const missing = []
        let firstWrong = null
        for (const field of [firstName, username, role, level, confirmation]) {
            field.touched = true
            if (field.problem === "")
                continue
            firstWrong = firstWrong ?? field
            if (field !== confirmation && field.isEmpty)
                missing.push(field.title)
        }
        if (missing.length > 0)
            Messages.showErrorToast(qsTrId("Please complete required fields:") + " " + missing.join(qsTrId(", ")))
        firstWrong?.focusEditor()
        return firstWrong === null
    }

    component PasswordField: TextField {
        password: true
        enabled: root.editPassword
        onObscuredChanged: root.obscurePassword = obscured

        Binding on obscured { value: root.obscurePassword } // both are shown or hidden together
    }

    width: parent ? parent.width : 0
    paired: (parent as SectionFlow)?.paired ?? width >= 900
    onNewPasswordChanged: root.editor.set("password", root.newPassword)

    FormPicture { key: "profileImageUri"; wide: true }
    FormText { id: firstName; key: "firstName"; title: qsTrId("first name"); mandatory: true }
    FormText { key: "lastName"; title: qsTrId("last name") }
    FormText { id: username; key: "username"; title: qsTrId("username"); mandatory: true }
    FormPicker { id: role; key: "role"; title: qsTrId("role"); list: Session.lists.roles; mandatory: true; enabled: !root.restricted }
    Section {
        visible: !root.firstUser && !root.isNew
        wide: true

        CheckRow { text: qsTrId("change password"); checked: root.editPassword; onToggled: root.editPassword = checked }
    }
    Section {
        title: qsTrId("password")

        PasswordField { id: password }
    }
    FormField {
        id: confirmation

        key: "confirmPassword"
        title: qsTrId("confirm password")
        problem: root.newPassword !== undefined && confirmed.text !== password.text ? qsTrId("passwords mismatch") : ""

        PasswordField { id: confirmed; error: confirmation.error; onEditingFinished: confirmation.touched = true }
    }
    FormSwitch { key: "isActive"; title: qsTrId("active / inactive"); yesText: qsTrId("active"); noText: qsTrId("inactive"); noTone: Theme.bad; enabled: !root.restricted }
    FormNumber {
        id: level

        key: "level"
        title: qsTrId("level")
        problem: value >= 1 && value <= 100 ? "" : qsTrId("level must be from 1 to 100")
        enabled: !root.restricted
    }
    FormPicker { key: "language"; title: qsTrId("user language ..."); list: Session.lists.languages }
}
