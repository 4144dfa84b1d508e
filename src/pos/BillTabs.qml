pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// The open bills. They share the width as long as each keeps room for its name, and the current one for its buttons.
ListView {
    id: root

    required property OpenDocuments bills
    readonly property real currentWidth: Math.max(216, Math.min(360, width / count), Math.min((currentItem as BillTab)?.wholeWidth ?? 0, width - (count - 1) * 140))
    readonly property real room: width - currentWidth ///< for the others
    /// Where not all have room, half a tab is in view: else nothing would tell that there are more.
    readonly property real otherWidth: room / (count - 1) >= 140 ? Math.min(360, room / (count - 1)) : room / (Math.max(1, Math.floor(room / 140 - 0.5)) + 0.5)

    function choose(index: int) {
        if (index < 0 || index >= root.count)
            return
        root.bills.currentIndex = index
        root.currentItem.forceActiveFocus(Qt.TabFocusReason)
    }

    function edit(index: int, document: OpenDocument) {
        root.bills.currentIndex = index // which may be on hold
        Forms.show("Documents/BillClientDialog", { document: document })
    }

    implicitHeight: Theme.rowHeight
    orientation: ListView.Horizontal
    boundsBehavior: Flickable.StopAtBounds
    keyNavigationEnabled: false
    clip: true
    highlightMoveDuration: Theme.calm
    model: root.bills
    currentIndex: root.bills.currentIndex
    delegate: BillTab {
        required property int index

        width: checked ? root.currentWidth : root.otherWidth
        checked: root.bills.current === document
        onClicked: root.bills.currentIndex = index
        onEditClicked: root.edit(index, document)
        onCloseClicked: root.bills.askToClose(document.key)
        Keys.onLeftPressed: root.choose(index + (mirrored ? 1 : -1))
        Keys.onRightPressed: root.choose(index + (mirrored ? -1 : 1))
    }
}
