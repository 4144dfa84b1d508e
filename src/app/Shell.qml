pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Scales
import Talvoro.Session
import Talvoro.Ui

/// What a signed-in user works in: the page of the current section, and the side menu, for which a page moves aside where
/// there is room. Elsewhere the menu lies on top, and always at the till, which needs all its room.
FocusScope {
    id: root

    readonly property bool inSettings: Navigation.section === "settings"
    readonly property bool roomy: width >= ((page as Page)?.spacious ? Theme.roomyWidth : Theme.desktopWidth) && !inSettings && Navigation.section !== "posPage"
    property bool menuAside: true
    readonly property var badges: ({ notifications: Session.lists.notifications.unseen, shortages: Navigation.canOpen("shortages") ? Session.lists.shortages.asked : 0 })
    readonly property ScaleLink scale: TillScale ///< connects while there is nothing to weigh yet
    readonly property Item page: inSettings ? settings.item as Item : pages.page

    /// The pages of the settings end when the user goes elsewhere.
    function open(key: string) {
        if (key === Navigation.section)
            (root.page as Page)?.chosenAgain()
        else if (root.inSettings)
            Forms.leave(() => Navigation.open(key))
        else
            Navigation.open(key)
    }

    focus: true

    component UserMenu: SideMenu {
        entries: Navigation.menu
        badges: root.badges
        currentKey: Navigation.section
        userName: Session.user.username ?? ""
        fullName: [Session.user.firstName, Session.user.lastName].filter(name => name).join(" ")
        picture: Files.urlOf(Session.user.profileImageUri ?? "")
        userOffered: Navigation.canOpen("profile")
        onEntryClicked: key => root.open(key)
        onUserClicked: root.open("profile")
        onMoreClicked: root.open("settings")
        onSignOutClicked: Session.lists.documents.leave(() => Session.signOut())
    }

    UserMenu { id: asideMenu; visible: root.roomy && root.menuAside; anchors { left: parent.left; top: parent.top; bottom: parent.bottom } }
    PageHost {
        id: pages

        visible: !root.inSettings
        anchors { fill: parent; leftMargin: asideMenu.visible ? asideMenu.width : 0 }
        source: Navigation.section === "settings" ? "" : Navigation.page // not by `inSettings`, which may be late
        focus: visible
    }
    Loader { // made anew each time: what was not saved there is dropped
        id: settings

        anchors.fill: parent
        source: Navigation.section === "settings" ? Navigation.page : ""
        focus: root.inSettings
    }
    Binding { target: Theme; property: "besidePage"; value: root.inSettings ? settings.item?.besidePage ?? 0 : pages.anchors.leftMargin }
    Binding { target: root.page; property: "menuOffered"; value: !root.inSettings || Navigation.mainSection === "settings"; when: root.page !== null }
    Binding { target: root.page; property: "menuBadge"; value: root.badges.notifications + root.badges.shortages; when: root.page !== null }
    Binding { target: settings.item; property: "badges"; value: root.badges; when: settings.item !== null }
    Connections {
        target: root.page
        ignoreUnknownSignals: true

        function onMenuClicked() {
            if (root.roomy)
                root.menuAside = !root.menuAside
            else
                menu.openFrom(root.Window.activeFocusItem as T.Control)
        }
    }
    Popup {
        id: menu

        property bool byKeys: false

        function openFrom(button: T.Control) {
            menu.byKeys = button?.visualFocus === true
            menu.open()
        }

        parent: T.Overlay.overlay
        x: root.LayoutMirroring.enabled ? parent.width - width * scale : 0
        margins: -1
        height: windowHeight
        modal: true
        background: null
        onOpened: (contentItem as SideMenu).focusEntries(menu.byKeys ? Qt.TabFocusReason : Qt.MouseFocusReason)
        contentItem: UserMenu {
            focus: true
            onEntryClicked: menu.close()
            onUserClicked: menu.close()
            onMoreClicked: menu.close()
        }
    }
}
