pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Catalogue
import Talvoro.Lists
import Talvoro.Ui

/// An item in a list.
ListRow {
    id: root

    required property int index
    required property var model
    required property ItemsLook look
    property bool infoOffered: false
    signal infoClicked()
    signal menuAsked(place: point)

    readonly property RecordFilter rows: ListView.view.model as RecordFilter
    readonly property bool pictured: !!model.picture
    readonly property bool service: model.isService === true
    readonly property bool showsStock: look.stock && !service

    component Amount: ItemFigure { selected: root.selected; anchors.verticalCenter: parent?.verticalCenter }

    width: ListView.view.width
    implicitHeight: 60
    text: model.name ?? ""
    warning: model.isActive === false ? qsTrId("inactive") : ""
    selected: model.selected === true // a row that waits to be used again has no model
    font.strikeout: !!model.deletedAt
    onClicked: {
        ListView.view.currentIndex = root.index // the arrow keys go on from here
        root.rows.choose(root.index)
    }
    onDoubleClicked: root.rows.open(root.index)
    onPressAndHold: root.menuAsked(Qt.point(root.pressX, root.pressY))
    ListView.onPooled: visible = false // else screen readers still find it
    ListView.onReused: visible = true
    ListView.onRemove: visible = false // the view may keep the one that had the focus

    TapHandler { acceptedButtons: Qt.RightButton; onTapped: point => root.menuAsked(point.position) }
    lead: Row {
        spacing: 12

        Label { anchors.verticalCenter: parent.verticalCenter; width: 32; text: root.index + 1; font.pixelSize: Theme.hintSize; color: root.selected ? Theme.primaryInk : Theme.soft; Accessible.ignored: true }
        ItemPicture {
            visible: root.pictured ? root.look.pictures : root.look.icons
            width: 40
            height: 40
            path: root.pictured ? root.model.picture : ""
            colour: root.model.color
            symbol: root.service ? "hand-heart" : "tag"
        }
    }
    tail: Row {
        height: parent?.height ?? 0
        spacing: 24

        Label { visible: root.service; anchors.verticalCenter: parent.verticalCenter; text: qsTrId("service"); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.selected ? Theme.primaryInk : Theme.soft }
        ItemStock { visible: root.showsStock; anchors.verticalCenter: parent.verticalCenter; selected: root.selected; stock: root.showsStock ? root.model.stock : undefined; unit: root.look.units ? root.model.unitName ?? "" : "" }
        Amount { visible: root.look.costPrice; label: qsTrId("cost price"); amount: root.model.costPrice ?? 0 }
        Amount { visible: root.look.salePrice; label: qsTrId(root.model.priceList ?? ""); amount: root.model.price ?? 0; discount: root.model.discount ?? null }
        Amount { visible: root.look.totalCost && root.model.totalCost !== undefined; label: qsTrId("totalCost"); amount: root.model.totalCost ?? 0 }
        Amount { visible: root.look.totalSale && root.model.totalSale !== undefined; label: qsTrId("totalSale"); amount: root.model.totalSale ?? 0 }
        IconButton { visible: root.infoOffered; anchors.verticalCenter: parent.verticalCenter; focusPolicy: Qt.NoFocus; icon { name: "info"; color: root.selected ? Theme.primaryInk : Theme.soft } text: qsTrId("item info"); onClicked: root.infoClicked() }
    }
}
