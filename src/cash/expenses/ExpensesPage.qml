pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// What the shop has spent, all of it and by category.
Page {
    id: root

    readonly property var expenses: Session.lists.expenses
    property var category: undefined ///< an id, or null for none; undefined for all
    readonly property bool isUsed: !category || expenses.categories.some(used => used.id === category)

    title: qsTrId("expenses")
    onIsUsedChanged: if (!root.isUsed) root.category = undefined // its last expense has gone
    actions: ListActions { id: tools; list: root.expenses }

    TabStrip {
        id: strip

        anchors { left: parent.left; right: parent.right; top: parent.top }

        lead: Tab { text: qsTrId("all"); checked: root.category === undefined; onClicked: root.category = undefined }
        Tab { text: qsTrId("Unclassified"); checked: root.category === null; onClicked: root.category = null }
        Repeater {
            model: root.expenses.categories
            delegate: Tab {
                required property var modelData

                text: modelData.title
                checked: root.category === modelData.id
                onClicked: root.category = modelData.id
            }
        }
    }
    Rule { id: line; anchors { left: parent.left; right: parent.right; top: strip.bottom } }
    RecordsView {
        id: view

        anchors { left: parent.left; right: parent.right; top: line.bottom; bottom: parent.bottom }
        focus: visible
        list: root.expenses
        where: root.category === undefined ? ({}) : ({ category: root.category })
        onOpened: id => tools.edit(id)
        Keys.onDeletePressed: tools.remove()
    }
    Connections {
        target: root.expenses

        function onAdded(ids: var) { view.show(ids[0]) }
    }
}
