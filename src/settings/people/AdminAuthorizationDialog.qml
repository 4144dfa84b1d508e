import QtQuick
import Talvoro.Ui

/// Asks for an administrator's name and password before something that only they may do. Whoever opens it checks them.
DialogFrame {
    id: root

    property string message
    property string error ///< why they were refused
    signal submitted(username: string, password: string)

    iconName: "shield-check"
    title: qsTrId("Administrator authorization required")
    acceptText: qsTrId("Authorize")
    acceptIcon: "user-check"
    width: Math.max(windowWidth * 2 / 5, Math.min(440, windowWidth - 32))
    onAboutToShow: {
        username.clear()
        password.clear()
        password.obscured = true
    }
    first: username
    onAccepted: submitted(username.text, password.text)

    Label { width: parent.width; padding: 12; bottomPadding: 0; text: root.message; wrapMode: Text.Wrap; color: Theme.soft }
    Section {
        wide: true

        TextField {
            id: username

            focus: true
            label: qsTrId("username")
            enabled: !root.busy
            Keys.onReturnPressed: password.forceActiveFocus(Qt.TabFocusReason)
            Keys.onEnterPressed: password.forceActiveFocus(Qt.TabFocusReason)
        }
    }
    Section {
        wide: true

        TextField {
            id: password

            label: qsTrId("password")
            password: true
            enabled: !root.busy
            onEnabledChanged: if (enabled) password.forceActiveFocus(Qt.TabFocusReason) // which it lost, for another try
        }
    }
    Problem { width: parent.width; text: root.error }
}
