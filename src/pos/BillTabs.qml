pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// The open bills. Each tab is as wide as its name. Where they are too many for that, the longest give way.
TabStrip {
    id: root

    required property OpenDocuments bills
    readonly property int leastWidth: 108
    readonly property var wholeWidths: root.shownTabs().filter(tab => !tab.checked).map(tab => (tab as BillTab).wholeWidth).sort((a, b) => a - b)
    readonly property real currentWidth: Math.min((root.shownTabs().find(tab => tab.checked) as BillTab)?.wholeWidth ?? 0, Math.max(200, width - wholeWidths.length * leastWidth))
    /// What the longest of the others may take.
    readonly property real otherWidth: {
        let room = root.width - root.currentWidth, left = root.wholeWidths.length
        for (const width of root.wholeWidths) {
            if (width > room / left)
                return Math.max(root.leastWidth, room / left)
            room -= width
            --left
        }
        return root.width
    }

    implicitHeight: Theme.rowHeight

    Repeater {
        model: root.bills
        delegate: BillTab {
            required property int index

            width: checked ? root.currentWidth : Math.min(wholeWidth, root.otherWidth)
            checked: root.bills.current === document
            onClicked: root.bills.currentIndex = index
            onEditClicked: {
                root.bills.currentIndex = index // which may be on hold
                if (document.editable)
                    Forms.show("Documents/BillClientDialog", { document: document })
            }
            onCloseClicked: root.bills.askToClose(document.key)
            onCheckedChanged: if (checked) root.showChecked()
        }
    }
}
