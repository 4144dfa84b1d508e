import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Shows what the state of the session asks for.
FocusScope {
    id: root

    property bool choosesShop: false

    Loader {
        id: page

        anchors.fill: parent
        focus: true
        source: {
            switch (Session.state) {
            case Session.Starting: return "StartingPage.qml"
            case Session.FirstRun: return "FirstRunPage.qml"
            case Session.SignedIn: return "Shell.qml"
            case Session.Failed: return root.choosesShop ? "PosProfilesPage.qml" : "OpeningFailedPage.qml"
            default: return root.choosesShop ? "PosProfilesPage.qml" : "SignInPage.qml"
            }
        }
    }
    Connections {
        target: page.item
        ignoreUnknownSignals: true

        function onShopsWanted() { root.choosesShop = true }
        function onDismissed() { root.choosesShop = false }
    }
    Connections {
        target: Session

        function onStateChanged() {
            root.choosesShop = false
            if (Session.state !== Session.SignedIn) {
                Forms.closeAll()
                Messages.closeOffers()
            }
        }
        function onPreferenceNotSaved(message: string) { Messages.showErrorToast(message) }
    }
}
