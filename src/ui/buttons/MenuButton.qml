import QtQuick

/// The three dots of a row. There are many rows, so its menu is made when somebody opens it, of what the row's own `entries` gives.
IconButton {
    id: root

    function entries(): var { return [] }

    icon.name: "dots-three-vertical"
    text: qsTrId("more actions")
    onClicked: (menu.createObject(root, { entries: root.entries() }) as Menu).openAt(root)

    Component { id: menu; Menu { id: opened; onClosed: opened.destroy(1000) } } // what was chosen runs after the closing
}
