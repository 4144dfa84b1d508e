pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.App
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui

/// The shops of this installation: opens another one, or begins a further one.
Cover {
    id: root

    readonly property int tileSize: 176
    signal dismissed()

    contentWidth: 3 * tileSize + 2 * 16
    Keys.onEscapePressed: root.dismissed()

    PosProfilesHolder { id: holder; onRefused: reason => authorization.error = reason }

    Heading {
        anchors.left: parent.left
        text: qsTrId("points of sale")
    }
    Item { width: 1; height: 24 }
    Spinner { visible: !holder.loaded; anchors.horizontalCenter: parent.horizontalCenter; size: 32; color: Theme.primary }
    Problem { visible: text !== ""; width: parent.width; text: holder.error }
    Flow {
        visible: holder.loaded
        width: parent.width
        spacing: 16

        component Tile: GridCell {
            width: root.tileSize
            height: root.tileSize
        }
        Repeater {
            model: holder.profiles

            Tile {
                required property var modelData

                text: modelData.name
                icon.name: "storefront"
                selected: modelData.current
                onClicked: modelData.current && Session.state === Session.SignedOut ? root.dismissed() : Session.switchPosProfile(modelData.posId)
                Component.onCompleted: if (modelData.current) forceActiveFocus(Qt.TabFocusReason)
            }
        }
        Tile {
            text: qsTrId("add")
            icon.name: "plus"
            onClicked: Session.state === Session.SignedOut ? authorization.open() : Session.addPosProfile() // a shop that can't be opened has nobody to ask
        }
    }
    AdminAuthorizationDialog {
        id: authorization

        message: qsTrId("administrator adds shop")
        busy: holder.authorizing
        onAboutToShow: error = ""
        onSubmitted: (username, password) => holder.add(username, password)
    }

    buttons: Button { text: qsTrId("back"); onClicked: root.dismissed() }
}
