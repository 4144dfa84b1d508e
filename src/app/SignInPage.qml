import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Lets a user in, after the choice of the shop when there are several.
Cover {
    id: root

    property bool busy: false
    property string problem
    readonly property bool low: height < 624 ///< the message at the end has to be in view
    signal shopsWanted()

    function correct(field: var) {
        field.forceActiveFocus()
        field.offerAnew() // it may have had the focus
    }
    function signIn() {
        if (username.text === "") {
            username.error = qsTrId("username required")
            root.correct(username)
        } else if (!root.busy) {
            root.busy = true
            Session.signIn(username.text, password.text)
        }
    }

    Component.onCompleted: username.forceActiveFocus()

    Connections {
        target: Session

        function onSignInFailed(reason: int, message: string) {
            root.busy = false
            root.problem = message
            if (reason === Session.UnknownUser)
                root.correct(username)
            else if (reason === Session.WrongPassword)
                root.correct(password)
        }
    }

    Logo { anchors.horizontalCenter: parent.horizontalCenter; height: root.low ? 72 : 138 }
    Item { width: 1; height: root.low ? 24 : 64 }
    Button {
        width: parent.width
        kind: Button.Quiet
        text: Session.settings.posName || "---"
        textColor: Theme.primary
        icon.name: "arrows-clockwise"
        iconLast: true
        onClicked: root.shopsWanted()
    }
    Item { width: 1; height: 32 }
    TextField {
        id: username

        width: parent.width
        label: qsTrId("username")
        hint: qsTrId("enter your username")
        onTextEdited: error = ""
        onAccepted: password.text === "" ? password.forceActiveFocus() : root.signIn()
    }
    Item { width: 1; height: 16 }
    TextField {
        id: password

        width: parent.width
        label: qsTrId("password")
        hint: qsTrId("enter your secure password")
        password: true
        onAccepted: root.signIn()
    }
    Item { width: 1; height: 32 }
    Button { width: parent.width; kind: Button.Main; text: qsTrId("login"); busy: root.busy; onClicked: root.signIn() }
    Item { width: 1; height: 32 }
    Problem { width: parent.width; text: root.problem }
}
