import QtQuick
import Talvoro.Ui

/// An alert in the list: what it waits for, and whether it still does.
RecordRow {
    id: root

    readonly property bool byValue: model.type === "valueBased"
    readonly property string iconName: byValue ? "trend-up" : "clock"

    component Tag: Rectangle {
        id: tag

        property string text
        property color tone: Theme.soft

        width: label.width + 16
        height: 24
        radius: Theme.controlRadius
        color: Qt.alpha(tone, 0.12)

        Label { id: label; anchors.centerIn: parent; text: tag.text; color: tag.tone; font { pixelSize: Theme.hintSize; weight: Font.Bold } }
    }

    implicitHeight: 116 + topInset
    topInset: 8
    leftInset: 8
    rightInset: 8
    leftPadding: 24
    rightPadding: 24
    topPadding: 8 + 12
    bottomPadding: 12

    background: CardFace { control: root; selected: root.selected; reachedByKeys: root.reachedByKeys }
    contentItem: Item {
        Rectangle {
            id: box

            width: 32
            height: 32
            radius: Theme.controlRadius
            anchors.left: parent.left
            color: Theme.tint

            Icon { anchors.centerIn: parent; name: root.iconName; color: Theme.primary }
        }
        Label {
            anchors { left: box.right; leftMargin: 12; right: mark.left; rightMargin: 12; verticalCenter: box.verticalCenter }
            text: root.text
            font { pixelSize: Theme.textSize; weight: Font.Bold }
            Accessible.ignored: true
        }
        Rectangle {
            id: mark

            anchors { right: parent.right; verticalCenter: box.verticalCenter }
            width: 20
            height: 20
            radius: 10
            color: root.selected ? Theme.primary : "transparent"
            border { width: root.selected ? 0 : 1; color: Theme.soft }

            Icon { visible: root.selected; anchors.centerIn: parent; name: "check"; style: "bold"; size: 12; color: Theme.primaryInk }
        }
        Row {
            anchors { left: parent.left; leftMargin: 6; top: box.bottom; topMargin: 8 }
            spacing: 8

            Icon { anchors.verticalCenter: parent.verticalCenter; name: root.iconName; color: Theme.soft }
            Label {
                color: Theme.soft
                text: root.byValue ? (root.model.triggerValue === undefined || root.model.triggerValue === null ? qsTrId("no value") : Numbers.formatTrimmedDecimal(root.model.triggerValue))
                                   : root.model.triggerDate ? Dates.formatDateTime(root.model.triggerDate, Translator.locale, "E yyyy/MM/dd a HH:mm") : qsTrId("no date")
            }
        }
        Row {
            anchors { left: parent.left; bottom: parent.bottom }
            spacing: 8

            Tag { text: root.model.isActive ? qsTrId("active") : qsTrId("inactive"); tone: root.model.isActive ? Theme.good : Theme.bad }
            Tag { text: qsTrId(root.model.category) }
            Tag { visible: root.model.isEvaluated === true; text: qsTrId("evaluated"); tone: Theme.primary }
        }
    }
}
