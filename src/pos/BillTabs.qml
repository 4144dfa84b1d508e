pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// The open bills. Each tab is as wide as its name. Where they are too many for that the longest give way first, and then the strip
/// scrolls, with a part of a tab in view: else nothing would tell that there are more.
TabStrip {
    id: root

    required property OpenDocuments bills
    readonly property int leastWidth: 108
    readonly property var wholeWidths: root.shownTabs().filter(tab => !tab.checked).map(tab => (tab as BillTab).wholeWidth).sort((a, b) => a - b)
    readonly property real currentWidth: Math.max(200, width - wholeWidths.length * leastWidth)
    readonly property real otherWidth: {
        let room = root.width - Math.min(root.currentWidth, root.currentWhole), left = root.wholeWidths.length
        if (room < left * root.leastWidth)
            return room / (Math.max(1, Math.floor(room / root.leastWidth - 0.5)) + 0.5)
        for (const width of root.wholeWidths) {
            if (width > room / left)
                return room / left
            room -= width
            --left
        }
        return root.width
    }
    readonly property real currentWhole: (root.shownTabs().find(tab => tab.checked) as BillTab)?.wholeWidth ?? 0

    implicitHeight: Theme.rowHeight

    Repeater {
        model: root.bills
        delegate: BillTab {
            required property int index

            width: Math.min(wholeWidth, checked ? root.currentWidth : root.otherWidth)
            checked: root.bills.current === document
            onClicked: root.bills.currentIndex = index
            onEditClicked: {
                root.bills.currentIndex = index // which may be on hold
                Forms.show("Documents/BillClientDialog", { document: document })
            }
            onCloseClicked: root.bills.askToClose(document.key)
            onCheckedChanged: if (checked) root.showChecked()
        }
    }
}
