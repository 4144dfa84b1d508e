import QtQuick
import Talvoro.Ui

/// What its user has to know of an open document, above that. Without a text it takes no room.
Item {
    property alias text: words.text

    visible: text !== ""
    width: parent.width
    height: visible ? words.implicitHeight + 16 : 0

    Icon { id: mark; anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter } name: "warning-circle"; color: Theme.warn }
    Label { id: words; anchors { left: mark.right; leftMargin: 8; right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter } wrapMode: Text.Wrap; font.weight: Font.Bold; color: Theme.warn }
    Rule { anchors { left: parent.left; right: parent.right; bottom: parent.bottom } }
}
