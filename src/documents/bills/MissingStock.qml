pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// How much of an item is wanted and how much is there, for the question whether to sell it all the same.
Column {
    id: root

    property string name
    property var media: []
    property var itemColor
    property real required
    property var available ///< nothing for who may not know

    component Fact: Item {
        id: fact

        property string text
        property real number
        property color color: Theme.ink

        width: root.width
        height: Theme.controlHeight

        Label { anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter } text: fact.text }
        Label { anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter } text: Numbers.formatNumberTrimmed(fact.number, 6); font.weight: Font.Bold; color: fact.color }
    }

    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 8
        topPadding: 6
        bottomPadding: 6

        Rectangle {
            id: place

            width: 40
            height: 40
            radius: Theme.controlRadius
            color: root.media.length > 0 ? Theme.sheet : !root.itemColor ? Theme.sunk : Colours.fromNumber(root.itemColor)

            Picture { visible: root.media.length > 0; anchors { fill: parent; margins: 2 } path: root.media[0] ?? "" }
            Icon { visible: root.media.length === 0; anchors.centerIn: parent; name: "tag"; color: Colours.inkOn(place.color) }
        }
        Label { anchors.verticalCenter: parent.verticalCenter; width: Math.min(implicitWidth, root.width - 48); text: root.name; wrapMode: Text.Wrap; font { pixelSize: Theme.textSize; weight: Font.Bold } }
    }
    Rectangle {
        width: parent.width
        height: facts.height
        radius: Theme.controlRadius
        color: Theme.sunk

        Column {
            id: facts

            Fact { text: qsTrId("Required quantity :"); number: root.required; color: Theme.bad }
            Rule { visible: root.available !== undefined; width: root.width }
            Fact { visible: root.available !== undefined; text: qsTrId("Quantity in inventory :"); number: root.available ?? 0 }
        }
    }
}
