import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The sections that the user may see and has not put into the side menu, and beside them the page of one.
FocusScope {
    id: root

    property bool menuOffered: false ///< there is no page to go back to, only the menu
    property int menuBadge: 0        ///< how many things wait in the menu
    property var badges: ({})        ///< and where, by the section's key
    property string wanted           ///< key of the section that was chosen
    readonly property var section: Navigation.settings.find(entry => entry.key === root.wanted) ?? Navigation.settings[0] ?? null
    readonly property bool roomy: Window.width >= Theme.desktopWidth
    readonly property real besidePage: spine.width
    signal menuClicked()

    Rectangle {
        id: spine

        anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
        width: Math.max(216, Math.round(root.width * 0.15))
        color: Theme.spine

        MenuRow {
            id: back

            anchors { left: parent.left; right: parent.right }
            implicitHeight: Theme.toolbarHeight
            narrow: true
            text: root.menuOffered ? qsTrId("menu") : qsTrId("back")
            badge: root.menuOffered ? root.menuBadge : 0
            icon.name: root.menuOffered ? "list" : LayoutMirroring.enabled ? "arrow-right" : "arrow-left"
            onClicked: root.menuOffered ? root.menuClicked() : Forms.leave(() => Navigation.open(Navigation.mainSection))
        }
        Rectangle { id: line; anchors { top: back.bottom; left: parent.left; right: parent.right } height: 1; color: "white"; opacity: 0.12 }
        MenuList {
            anchors { top: line.bottom; bottom: elsewhere.visible ? elsewhere.top : parent.bottom; left: parent.left; right: parent.right }
            visible: root.roomy
            narrow: true
            entries: Navigation.settings
            badges: root.badges
            currentKey: root.section?.key ?? ""
            onEntryClicked: key => key === root.section?.key ? (pages.page as Page)?.chosenAgain() : root.wanted = key
        }
        Label {
            id: elsewhere

            anchors { bottom: parent.bottom; left: parent.left; right: parent.right }
            visible: root.roomy && Session.preferences.quickAccessItems.length > 0
            padding: 16
            text: qsTrId("quick access sections are in the main menu")
            wrapMode: Text.Wrap
            font.pixelSize: Theme.hintSize
            color: Theme.spineSoft
        }
    }
    PageHost {
        id: pages

        anchors { left: spine.right; right: parent.right; top: parent.top; bottom: parent.bottom }
        visible: root.roomy
        focus: true
        source: root.section?.page ?? ""
    }
    Paragraph {
        anchors { left: spine.right; right: parent.right; top: parent.top; bottom: parent.bottom; margins: 24 }
        visible: text !== ""
        horizontalAlignment: Text.AlignHCenter
        text: !root.roomy ? qsTrId("Not Supported Yet") : !root.section ? qsTrId("You don't have permissions") : ""
    }
}
