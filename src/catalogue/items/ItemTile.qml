import QtQuick
import Talvoro.Catalogue
import Talvoro.Ui

/// An item in a grid: what it looks like, what it costs and how much of it is left.
RecordCell {
    id: root

    required property ItemsLook look
    property bool infoOffered: false
    signal infoClicked()
    signal menuAsked(place: point)

    readonly property bool inactive: model.isActive === false
    readonly property bool pictured: !!model.picture
    readonly property color ink: inactive ? Theme.warn : Theme.ink
    readonly property bool brief: width < (look.costPrice && look.salePrice ? 200 : 170) ///< all tiles of a view are equally wide, and so say the same
    readonly property bool showsStock: look.stock && model.isService !== true

    padding: 2
    topInset: 2
    bottomInset: 2
    leftInset: 2
    rightInset: 2
    text: model.name ?? ""
    onPressAndHold: root.menuAsked(Qt.point(root.pressX, root.pressY))

    background: Rectangle {
        radius: Theme.cardRadius
        color: Theme.sheet // as white as the grounds of many pictures
        border { width: root.selected ? 2 : 1; color: root.selected || root.hovered ? Theme.primary : root.look.place === "POSPage" ? "transparent" : Theme.rule }

        FocusRing { visible: root.reachedByKeys; control: root; gap: -4; radius: Theme.cardRadius - 2 }
    }
    contentItem: Item {
        RightClick { onTapped: point => root.menuAsked(point.position) }
        ItemPicture {
            visible: root.pictured ? root.look.pictures : root.look.icons
            anchors { top: parent.top; bottom: texts.top; left: parent.left; right: parent.right; margins: 10 }
            path: root.pictured ? root.model.picture : ""
            colour: root.model.color
            symbol: root.model.isService === true ? "hand-heart" : "tag"
        }
        Column {
            id: texts

            anchors { left: parent.left; right: parent.right; leftMargin: 8; rightMargin: 8; bottom: foot.top; bottomMargin: 6 }
            spacing: 4

            Label {
                anchors { left: parent.left; right: parent.right }
                height: 48 // two lines or three small ones, also for a short name: the pictures beside each other are equally large
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                text: root.text
                wrapMode: Text.Wrap
                maximumLineCount: 3
                fontSizeMode: Text.Fit
                minimumPixelSize: Theme.hintSize
                lineHeight: 1.1
                font { pixelSize: Theme.textSize; strikeout: !!root.model.deletedAt }
                color: root.ink
                Accessible.ignored: true
            }
            Label { visible: root.inactive; anchors.horizontalCenter: parent.horizontalCenter; text: qsTrId("inactive"); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: Theme.warn }
            ItemFigure { visible: root.look.costPrice; anchors.horizontalCenter: parent.horizontalCenter; room: parent.width; label: qsTrId(root.brief ? "cost" : "cost price"); amount: root.model.costPrice ?? 0 }
            ItemFigure {
                visible: root.look.salePrice
                anchors.horizontalCenter: parent.horizontalCenter
                room: parent.width
                label: qsTrId(root.brief ? "price" : root.model.priceList ?? "")
                amount: root.model.price ?? 0
                discount: root.model.discount ?? null
            }
            ItemFigure { visible: root.look.totalCost && root.model.totalCost !== undefined; anchors.horizontalCenter: parent.horizontalCenter; room: parent.width; label: qsTrId("totalCost"); amount: root.model.totalCost ?? 0 }
            ItemFigure { visible: root.look.totalSale && root.model.totalSale !== undefined; anchors.horizontalCenter: parent.horizontalCenter; room: parent.width; label: qsTrId("totalSale"); amount: root.model.totalSale ?? 0 }
        }
        Item { // clipped, because Qt 6.4 rounds all corners of a rectangle or none
            id: foot

            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: root.showsStock || root.model.isService === true ? 28 : 0
            clip: true

            Rectangle { anchors { fill: parent; topMargin: -12 } radius: Theme.cardRadius; color: Theme.ink; opacity: 0.05 }
            Label { visible: root.model.isService === true; anchors.centerIn: parent; text: qsTrId("service"); font { pixelSize: Theme.hintSize; weight: Font.Bold } color: Theme.soft }
            ItemStock { visible: root.showsStock; anchors.centerIn: parent; room: foot.width - 8; stock: root.showsStock ? root.model.stock : undefined; unit: root.look.units ? root.model.unitName ?? "" : "" }
        }
        Rectangle {
            visible: root.selected
            anchors { left: parent.left; top: parent.top; margins: 8 }
            width: 24
            height: 24
            radius: 12
            color: Theme.primary

            Icon { anchors.centerIn: parent; name: "check"; style: "bold"; size: 14; color: Theme.primaryInk }
        }
        IconButton {
            visible: root.infoOffered
            anchors { top: parent.top; right: parent.right }
            focusPolicy: Qt.NoFocus
            icon { name: "info"; color: Theme.soft }
            text: qsTrId("item info")
            onClicked: root.infoClicked()
        }
        Rectangle { anchors.fill: parent; radius: Theme.cardRadius; color: Theme.primary; opacity: root.down ? 0.1 : root.hovered ? 0.05 : 0 } // on the picture, too
    }
}
