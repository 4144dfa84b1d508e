pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// Reports that belong together, below their name.
Column {
    id: root

    required property var group ///< of `Reports.groups`
    signal chosen(kind: string)

    function goOn(item: Item) { item.forceActiveFocus(Qt.TabFocusReason) }

    topPadding: 16
    bottomPadding: 8

    Item {
        anchors { left: parent.left; right: parent.right }
        height: 40

        Icon { id: mark; anchors { left: parent.left; leftMargin: 20; verticalCenter: parent.verticalCenter } size: 24; style: "duotone"; name: root.group.icon; color: Theme.primary }
        Heading {
            anchors { left: mark.right; leftMargin: 12; right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            text: root.group.title
            font.pixelSize: Theme.textSize
        }
    }
    Rule { anchors { left: parent.left; right: parent.right; leftMargin: 20; rightMargin: 20 } }
    Repeater {
        model: root.group.kinds
        delegate: ListRow {
            id: row

            required property int index
            required property var modelData

            width: root.width
            ruled: index < root.group.kinds.length - 1
            text: modelData.name
            font.pixelSize: root.width < 280 ? Theme.controlSize : Theme.textSize // whole names rather than large ones
            Accessible.role: Accessible.Button
            Keys.onDownPressed: root.goOn(row.nextItemInFocusChain())
            Keys.onUpPressed: root.goOn(row.nextItemInFocusChain(false))
            onClicked: root.chosen(modelData.kind)
        }
    }
}
