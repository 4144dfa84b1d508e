import QtQuick
import Talvoro.Ui

/// The picture of an item, or without one a tag in its own colour, by which it is found as quickly.
Item {
    id: root

    property string path
    property var colour: null ///< a number; nothing and 0 are none
    property string symbol: "tag"
    property bool plain: false ///< the symbol alone
    property color ink: Theme.soft ///< without a colour

    readonly property color tone: !colour ? ink : colour === 0xFF000000 ? Theme.ink : Colours.fromNumber(colour) // black, but seen on a dark ground, too

    Picture { visible: root.path !== ""; anchors.fill: parent; path: root.path }
    Rectangle {
        visible: root.path === "" && !root.plain
        anchors.centerIn: parent
        width: Math.min(parent.width, parent.height)
        height: width
        radius: width / 2
        color: Qt.rgba(root.tone.r, root.tone.g, root.tone.b, 0.14)
    }
    Icon {
        visible: root.path === ""
        anchors.centerIn: parent
        name: root.symbol
        style: "duotone"
        size: Math.round(Math.min(parent.width, parent.height) * (root.plain ? 1 : 0.56))
        color: root.tone
    }
}
