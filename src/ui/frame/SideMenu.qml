import QtQuick

/// The spine of the program: who is signed in, where one can go, and the way out.
Rectangle {
    id: root

    property var entries: []  ///< the places to go: objects with `key`, `text` and `icon`
    property var badges: ({}) ///< how many things wait there, by key; those of places that aren't in the menu stand at its foot
    property string currentKey
    property string userName
    property string fullName
    property url picture
    property bool userOffered: true ///< a click on the user leads somewhere
    readonly property int badgeElsewhere: Object.keys(badges).reduce((sum, key) => entries.some(entry => entry.key === key) ? sum : sum + badges[key], 0)
    signal entryClicked(key: string)
    signal userClicked()
    signal signOutClicked()
    signal moreClicked()

    /// For the arrow keys. `reason` decides whether the focus shows.
    function focusEntries(reason: int) {
        const entry = (list.currentItem ?? list.itemAtIndex(0)) as Item
        if (entry)
            entry.forceActiveFocus(reason)
        else
            more.forceActiveFocus(reason)
    }

    implicitWidth: Theme.menuWidth
    color: Theme.spine

    ButtonBase {
        id: head

        anchors { left: parent.left; right: parent.right; top: parent.top }
        height: 92
        text: root.userName
        enabled: root.userOffered
        onClicked: root.userClicked()

        background: null
        contentItem: Item {
            Avatar { id: face; anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter } name: root.userName; picture: root.picture; ground: root.color }
            Column {
                anchors { left: face.right; leftMargin: 16; right: parent.right; rightMargin: 56; verticalCenter: parent.verticalCenter }
                spacing: 4

                Label { width: parent.width; text: root.userName === "" ? "--" : root.userName; font { pixelSize: Theme.titleSize; weight: Font.Bold } color: Theme.spineInk; Accessible.ignored: true }
                Label { width: parent.width; text: root.fullName; font.pixelSize: 15; color: Theme.spineSoft }
            }
            HoverFace { control: head; anchors.fill: parent; color: "white" }
            FocusRing { control: head; gap: -8; radius: Theme.cardRadius; border.color: Theme.spineInk }
        }
    }
    IconButton {
        anchors { right: parent.right; rightMargin: 8; verticalCenter: head.verticalCenter }
        size: Theme.rowHeight
        icon { name: "sign-out"; color: Theme.spineSoft }
        text: qsTrId("logout")
        onClicked: root.signOutClicked()
    }
    Rectangle { id: line; anchors { top: head.bottom; left: parent.left; right: parent.right } height: 1; color: "white"; opacity: 0.12 }
    MenuList {
        id: list

        anchors { top: line.bottom; topMargin: 8; bottom: foot.top; left: parent.left; right: parent.right }
        entries: root.entries
        badges: root.badges
        currentKey: root.currentKey
        onEntryClicked: key => root.entryClicked(key)
    }
    Rectangle { anchors { bottom: foot.top; left: parent.left; right: parent.right } height: 1; color: "white"; opacity: 0.12 }
    Item {
        id: foot

        anchors { bottom: parent.bottom; left: parent.left; right: parent.right }
        height: 60

        MenuRow { id: more; anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter } text: qsTrId("Additional options"); icon { name: "gear-six"; width: 25 } badge: root.badgeElsewhere; onClicked: root.moreClicked() }
    }
}
