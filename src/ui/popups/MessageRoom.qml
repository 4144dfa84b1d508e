import QtQuick
import Talvoro.Ui

/// Room that a page leaves for messages, as much as they take: nothing that stands around it is ever covered.
Item {
    id: root

    function offer(offered: bool) { Theme.messageRooms = Theme.messageRooms.filter(room => room !== root).concat(offered ? [root] : []) }

    implicitHeight: visible ? Theme.questionHeight + Theme.messageStep * Messages.places : 0
    onVisibleChanged: root.offer(visible)
    Component.onCompleted: root.offer(visible)
    Component.onDestruction: root.offer(false)
}
