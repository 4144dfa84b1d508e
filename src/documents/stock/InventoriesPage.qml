pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// The inventories, and in a tab for each of them what lies there.
Page {
    id: root

    readonly property RecordList list: Session.lists.inventories
    property string current ///< the id of the one whose tab is shown; empty for the list of them

    title: qsTrId("inventories")
    actions: [
        ToolButton { text: qsTrId("add"); icon.name: "plus"; enabled: root.list.canAdd; onClicked: Forms.open(root.list, "", null) },
        ToolButton { text: qsTrId("edit"); icon.name: "pencil-simple"; enabled: root.list.canEdit && root.current !== ""; onClicked: Forms.open(root.list, root.current, null) }
    ]

    RecordFilter { id: inventories; list: root.list }
    TabStrip {
        id: strip

        anchors { left: parent.left; right: parent.right; top: parent.top }

        lead: Tab { text: root.title; icon.name: "warehouse"; checked: root.current === ""; onClicked: root.current = "" }
        Repeater {
            model: inventories
            delegate: Tab {
                required property var model

                text: model.displayText
                checked: root.current === model.id
                onClicked: root.current = model.id
            }
        }
    }
    Rule { id: line; anchors { left: parent.left; right: parent.right; top: strip.bottom } }
    Item {
        anchors { left: parent.left; right: parent.right; top: line.bottom; bottom: parent.bottom }

        RecordsView {
            visible: root.current === ""
            visited: root.visible
            anchors.fill: parent
            focus: visible
            list: root.list
            several: false
            onViewTypeChosen: type => root.list.viewType = type
            selection: Selection {
                id: chosen

                list: root.list
                onChanged: {
                    if (chosen.count === 0)
                        return
                    root.current = chosen.ids[0]
                    chosen.clearSelection()
                }
            }
        }
        Repeater {
            model: inventories
            delegate: Loader { // what lies there is read when it is first looked at
                id: place

                required property var model
                readonly property bool wanted: root.current === model.id

                visible: wanted
                anchors.fill: parent
                focus: wanted
                onWantedChanged: if (place.wanted && String(place.source) === "") place.setSource("InventoryStock.qml", { inventoryId: place.model.id })
            }
        }
    }
}
