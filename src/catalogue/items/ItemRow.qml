import QtQuick
import Talvoro.Catalogue
import Talvoro.Ui

/// An item in a list.
RecordRow {
    id: root

    required property ItemsLook look
    property bool infoOffered: false
    signal infoClicked()
    signal menuAsked(place: point)

    readonly property bool inactive: model.isActive === false
    readonly property bool pictured: !!model.picture
    readonly property bool service: model.isService === true
    readonly property bool showsStock: look.stock && !service
    readonly property bool tight: width < 420 ///< the figures stand below the name, and no number before it
    readonly property color soft: selected ? Theme.primaryInk : Theme.soft

    implicitHeight: (tight ? Math.max(76, figures.height + 56) : Math.max(60, figures.height + 16)) + 1
    text: model.name ?? ""
    onPressAndHold: root.menuAsked(Qt.point(root.pressX, root.pressY))

    background: RowFace { control: root; selected: root.selected; reachedByKeys: root.reachedByKeys; tint: Theme.clear; lead: picture.visible ? (root.tight ? 8 : 52) + 48 : 0 }
    contentItem: Item {
        RightClick { onTapped: point => root.menuAsked(point.position) }
        Label { id: place; visible: !root.tight; anchors { left: parent.left; leftMargin: root.tight ? 8 : 20; verticalCenter: parent.verticalCenter } width: root.tight ? 0 : 32; text: root.index + 1; font.pixelSize: Theme.hintSize; color: picture.visible ? Theme.soft : root.soft; Accessible.ignored: true }
        ItemPicture {
            id: picture

            visible: root.pictured ? root.look.pictures : root.look.icons
            anchors { left: place.right; leftMargin: 4; verticalCenter: parent.verticalCenter }
            width: visible ? 40 : 0
            height: 40
            path: root.pictured ? root.model.picture : ""
            colour: root.model.color
            symbol: root.service ? "hand-heart" : "tag"
        }
        Label {
            id: name

            anchors { left: picture.right; leftMargin: 12; right: root.tight ? info.left : figures.left; rightMargin: root.tight ? 20 : 12; top: parent.top; topMargin: root.tight ? 6 : Math.round((parent.height - height - (stock.visible ? stock.height + 4 : 0)) / 2) }
            height: root.tight ? 40 : 28 // two lines, also for a short name: the figures below stand in line
            text: root.text
            wrapMode: Text.Wrap
            maximumLineCount: 2
            fontSizeMode: Text.Fit
            minimumPixelSize: Theme.hintSize
            font { pixelSize: root.tight ? Theme.controlSize : Theme.textSize; weight: Font.Bold; strikeout: !!root.model.deletedAt }
            color: root.selected ? Theme.primaryInk : root.inactive ? Theme.warn : Theme.ink
            Accessible.ignored: true
        }
        Row {
            id: stock

            visible: root.showsStock || root.service || root.inactive
            anchors { left: name.left; top: name.bottom; topMargin: 4 }
            spacing: 16

            Label { visible: root.service; text: qsTrId("service"); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.soft }
            ItemStock { visible: root.showsStock; selected: root.selected; stock: root.showsStock ? root.model.stock : undefined; unit: root.look.units ? root.model.unitName ?? "" : "" }
            Label { visible: root.inactive; text: qsTrId("inactive"); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.selected ? Theme.primaryInk : Theme.warn }
        }
        Column {
            id: figures

            readonly property real room: root.tight ? name.width - (stock.visible ? stock.width + 12 : 0) : Infinity

            anchors { right: info.left; rightMargin: 20; top: parent.top; topMargin: root.tight ? 48 : Math.round((parent.height - height) / 2) }
            spacing: 4

            ItemFigure { visible: root.look.costPrice; anchors.right: parent.right; selected: root.selected; room: figures.room; label: qsTrId(root.tight ? "cost" : "cost price"); amount: root.model.costPrice ?? 0 }
            ItemFigure { visible: root.look.salePrice; anchors.right: parent.right; selected: root.selected; room: figures.room; label: qsTrId(root.tight ? "price" : root.model.priceList ?? ""); amount: root.model.price ?? 0; discount: root.model.discount ?? null }
            ItemFigure { visible: root.look.totalCost && root.model.totalCost !== undefined; anchors.right: parent.right; selected: root.selected; room: figures.room; label: qsTrId("totalCost"); amount: root.model.totalCost ?? 0 }
            ItemFigure { visible: root.look.totalSale && root.model.totalSale !== undefined; anchors.right: parent.right; selected: root.selected; room: figures.room; label: qsTrId("totalSale"); amount: root.model.totalSale ?? 0 }
        }
        IconButton {
            id: info

            visible: root.infoOffered
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            width: visible ? implicitWidth : 0
            focusPolicy: Qt.NoFocus
            icon { name: "info"; color: root.soft }
            text: qsTrId("item info")
            onClicked: root.infoClicked()
        }
        Rectangle { visible: root.hovered && !root.selected; anchors.fill: parent; color: Theme.primary; opacity: 0.12 } // as `Theme.tint`, on the white of a picture, too
    }
}
