import QtQuick

/// The frame of a list page: menu button and actions on the ground, the page's name in the far corner like a running
/// head, and below them the sheet with the page's content.
Rectangle {
    id: root

    property string title
    property string note        ///< beside the title
    property bool spacious: false ///< in a small window it needs the room of the menu beside it
    property bool menuOffered: false
    property int menuBadge: 0   ///< how many things wait there
    property bool bare: false   ///< the content lies on the ground, as cards do, without the sheet
    readonly property real actionWidth: Math.max(72, Math.min(128, Math.round(width * 0.12))) ///< leaves room for the title, also beside an open menu
    property alias actions: actions.data
    default property alias body: sheet.data
    signal menuClicked()
    signal chosenAgain()        ///< in the menu, which leads back to where the page begins

    color: Theme.ground

    Row {
        id: tools

        anchors { left: parent.left; leftMargin: 8; top: parent.top }
        height: Theme.toolbarHeight

        IconButton {
            visible: root.menuOffered
            size: Theme.toolbarHeight
            icon { name: "list"; width: 24 }
            text: qsTrId("menu")
            onClicked: root.menuClicked()

            Badge { visible: root.menuBadge > 0; text: root.menuBadge; anchors { right: parent.right; top: parent.top; margins: 7 } }
        }
        Row { id: actions }
    }
    Heading {
        id: heading

        anchors { right: parent.right; rightMargin: 24; top: parent.top }
        width: Math.min(implicitWidth, parent.width - tools.width - 40)
        height: Theme.toolbarHeight
        text: root.title
    }
    Label {
        anchors { left: tools.right; leftMargin: 16; right: heading.left; rightMargin: 10; top: parent.top }
        height: Theme.toolbarHeight
        horizontalAlignment: Text.AlignRight
        text: root.note
        color: Theme.soft
    }
    Sheet {
        id: sheet

        color: root.bare ? "transparent" : Theme.sheet
        anchors { top: parent.top; topMargin: Theme.toolbarHeight; bottom: news.top; bottomMargin: 16; left: parent.left; leftMargin: 16; right: parent.right; rightMargin: 16 }
    }
    MessageRoom {
        id: news

        visible: tools.width + 24 > root.width - Theme.messageWidth(root.Window.width / Theme.appScale) // in the corner they would cover actions
        anchors { bottom: parent.bottom; left: parent.left; leftMargin: 16; right: parent.right; rightMargin: 16 }
    }
}
