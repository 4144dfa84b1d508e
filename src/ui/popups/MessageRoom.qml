import QtQuick
import Talvoro.Ui

/// Room that a page leaves for messages, as much as they take: nothing that stands around it is ever covered.
Item {
    id: root

    property real lent: 0 ///< to what else asks for attention, above the messages

    function offer() {
        if (root.visible)
            Theme.messageRoom = root
        else if (Theme.messageRoom === root)
            Theme.messageRoom = null
    }

    implicitHeight: lent + Theme.messageStep * Messages.places
    onVisibleChanged: root.offer()
    Component.onCompleted: root.offer()
}
