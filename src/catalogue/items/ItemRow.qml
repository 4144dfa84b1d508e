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
    readonly property color soft: selected ? Theme.primaryInk : Theme.soft

    implicitHeight: Math.max(60, figures.height + 16) + 1
    text: model.name ?? ""
    onPressAndHold: root.menuAsked(Qt.point(root.pressX, root.pressY))

    background: RowFace { control: root; selected: root.selected; reachedByKeys: root.reachedByKeys }
    contentItem: Item {
        TapHandler { acceptedButtons: Qt.RightButton; onTapped: point => root.menuAsked(point.position) } // on the row itself it would be a click, too
        Label { id: place; anchors { left: parent.left; leftMargin: 20; verticalCenter: parent.verticalCenter } width: 32; text: root.index + 1; font.pixelSize: Theme.hintSize; color: root.soft; Accessible.ignored: true }
        ItemPicture {
            id: picture

            visible: root.pictured ? root.look.pictures : root.look.icons
            anchors { left: place.right; leftMargin: 4; verticalCenter: parent.verticalCenter }
            width: visible ? 40 : 0
            height: 40
            path: root.pictured ? root.model.picture : ""
            colour: root.model.color
            ink: root.soft
            symbol: root.service ? "hand-heart" : "tag"
        }
        Column {
            anchors { left: picture.right; leftMargin: 12; right: figures.left; rightMargin: 12; verticalCenter: parent.verticalCenter }
            spacing: 4

            Label {
                width: parent.width
                text: root.text
                font { pixelSize: Theme.textSize; weight: Font.Bold; strikeout: !!root.model.deletedAt }
                color: root.selected ? Theme.primaryInk : root.inactive ? Theme.warn : Theme.ink
                Accessible.ignored: true
            }
            Row {
                visible: root.showsStock || root.service || root.inactive
                anchors.left: parent.left
                spacing: 16

                Label { visible: root.service; text: qsTrId("service"); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.soft }
                ItemStock { visible: root.showsStock; selected: root.selected; stock: root.showsStock ? root.model.stock : undefined; unit: root.look.units ? root.model.unitName ?? "" : "" }
                Label { visible: root.inactive; text: qsTrId("inactive"); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: root.selected ? Theme.primaryInk : Theme.warn }
            }
        }
        Column {
            id: figures

            anchors { right: info.left; rightMargin: 20; verticalCenter: parent.verticalCenter }
            spacing: 4

            ItemFigure { visible: root.look.costPrice; anchors.right: parent.right; selected: root.selected; label: qsTrId("cost price"); amount: root.model.costPrice ?? 0 }
            ItemFigure { visible: root.look.salePrice; anchors.right: parent.right; selected: root.selected; label: qsTrId(root.model.priceList ?? ""); amount: root.model.price ?? 0; discount: root.model.discount ?? null }
            ItemFigure { visible: root.look.totalCost && root.model.totalCost !== undefined; anchors.right: parent.right; selected: root.selected; label: qsTrId("totalCost"); amount: root.model.totalCost ?? 0 }
            ItemFigure { visible: root.look.totalSale && root.model.totalSale !== undefined; anchors.right: parent.right; selected: root.selected; label: qsTrId("totalSale"); amount: root.model.totalSale ?? 0 }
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
    }
}
