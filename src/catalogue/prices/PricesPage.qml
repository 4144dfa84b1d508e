import QtQuick
import Talvoro.Catalogue
import Talvoro.Session
import Talvoro.Ui

/// The price lists, and beside them the items that have a price in the chosen one.
ListPage {
    id: root

    readonly property var chosen: list.selection.ids
    readonly property bool itemsShown: Session.rights.canShowItems

    title: qsTrId("settings.sections.pricesList")
    list: Session.lists.prices
    several: false
    listWidth: itemsShown ? 0.5 : 1

    Rectangle { visible: root.itemsShown; anchors { top: parent.top; bottom: parent.bottom; horizontalCenter: parent.horizontalCenter } width: 2; color: Theme.rule }
    Item {
        visible: root.itemsShown
        anchors { top: parent.top; bottom: parent.bottom; right: parent.right }
        width: Math.floor(parent.width / 2) - 1

        Label {
            visible: root.chosen.length !== 1
            anchors { fill: parent; margins: 24 }
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            text: qsTrId("Select Price to View its Items")
            font.pixelSize: Theme.textSize
            color: Theme.soft
        }
        ItemsBrowser {
            visible: root.chosen.length === 1
            anchors.fill: parent
            place: "PricesPage"
            editing: true
            groupsEditable: true
            where: ({ priceLists: root.chosen })
            onEdited: id => Forms.open(list, id, null)
        }
    }
}
