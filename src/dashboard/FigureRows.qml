pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// The entries of a card under each other: a name, perhaps with a note, and at the end an amount or a text. Ten have room; more
/// than that scroll.
ListView {
    id: root

    property var entries
    property string nameKey
    property string valueKey       ///< of the amount
    property string unit           ///< behind it
    property string icon
    property color iconColor: Theme.primary
    property bool ranked: false    ///< numbered, in place of an icon
    /// The widest amount has so many digits before the point.
    readonly property int places: (entries ?? []).reduce((places, entry) => Math.max(places, String(Math.trunc(entry[valueKey] ?? 0)).length), 1)

    // A card may have its own.
    function noteOf(entry: var): string { return "" }
    function textOf(entry: var): string { return "" } ///< in place of an amount
    function toneOf(entry: var): color { return Theme.ink }

    width: parent?.width ?? 0
    height: Math.min(count, 10) * 54
    interactive: count > 10
    activeFocusOnTab: interactive
    Accessible.role: Accessible.List
    Keys.forwardTo: ScrollKeys { view: root }
    boundsBehavior: Flickable.StopAtBounds
    clip: interactive
    model: entries
    T.ScrollBar.vertical: ScrollBar {}
    delegate: Item {
        id: row

        required property var modelData
        required property int index
        readonly property string name: modelData[root.nameKey]
        readonly property string note: root.noteOf(modelData)
        readonly property string text: root.textOf(modelData)
        readonly property color tone: root.toneOf(modelData)

        width: root.width
        height: 54
        Accessible.role: Accessible.ListItem
        Accessible.name: qsTrId(name)

        Rectangle { visible: row.activeFocus; anchors.fill: parent; color: Theme.tint }
        Rule { visible: row.index > 0; anchors { left: parent.left; right: parent.right; leftMargin: 16; rightMargin: 16 } }
        Item {
            id: lead

            anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter }
            width: root.ranked ? 30 : 20
            height: width

            Icon { visible: !root.ranked; name: root.icon; color: root.iconColor }
            Rectangle {
                visible: root.ranked
                anchors.fill: parent
                radius: 15
                color: Theme.tint

                Label { anchors.centerIn: parent; text: row.index + 1; font.weight: Font.Bold; color: Theme.primary }
            }
        }
        Column {
            anchors { left: lead.right; leftMargin: 12; right: tail.left; rightMargin: 12; verticalCenter: parent.verticalCenter }
            spacing: 2

            Label { width: parent.width; text: qsTrId(row.name); wrapMode: Text.Wrap; maximumLineCount: row.note === "" ? 2 : 1; font.pixelSize: root.width < 360 ? Theme.controlSize : Theme.textSize }
            Label { visible: row.note !== ""; width: parent.width; text: row.note; font.pixelSize: Theme.hintSize; color: Theme.soft }
        }
        Row {
            id: tail

            anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            spacing: 6

            Label { visible: row.text !== ""; text: Translator.isolated(row.text); font { pixelSize: Theme.textSize; weight: Font.Bold } color: row.tone }
            Figure {
                visible: root.valueKey !== ""
                value: row.modelData[root.valueKey] ?? 0
                places: root.places
                font { family: Theme.fontFamily; pixelSize: Theme.textSize; weight: Font.Bold }
                color: row.tone
            }
            Label { // a narrow card needs the room for its names
                visible: root.unit !== "" && root.valueKey !== "" && root.width >= 300
                text: root.unit
                font { pixelSize: Theme.textSize; weight: Font.Bold }
                color: row.tone
            }
        }
    }
}
