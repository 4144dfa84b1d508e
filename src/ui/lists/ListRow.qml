import QtQuick

/// A row of a list: an icon, a name, and what stands behind it. The name comes first: what doesn't fit into `tailRoom` shrinks, moves under
/// something else or goes into a menu, and a sum, a state or a button never cuts a name of usual length. All rows of a view are equally
/// wide, and so decide alike.
ViewRow {
    id: root

    property bool ruled: true        ///< a hairline to the next row
    property string warning          ///< why the record is not in use, in a word
    property string note             ///< below the name
    property int noteLines: 1        ///< that the note may take
    property string noteEnd          ///< follows in its last line, unless it would be cut
    property alias lead: lead.data   ///< in place of an icon
    property alias tail: tail.data
    readonly property alias textWidth: label.width ///< of the name, and of what stands below it

    readonly property int usualName: 216 ///< what one takes, in bold
    readonly property real nameStart: icon.name !== "" ? 60 : lead.width > 0 ? lead.width + 32 : 20
    readonly property real tailRoom: width - nameStart - usualName - 12 - 20
    readonly property color textColor: !enabled ? Theme.soft : warning !== "" && !selected ? Theme.warn : Theme.selectedForegroundColor(selected)

    implicitHeight: (root.note !== "" ? 46 + 18 * root.noteLines : Theme.rowHeight) + (ruled ? 1 : 0)
    implicitWidth: label.x + label.implicitWidth + 20
    font { pixelSize: Theme.textSize; weight: selected ? Font.Bold : Font.Normal }
    icon.color: warning !== "" ? Theme.soft : Theme.primary
    Accessible.description: warning

    background: RowFace { control: root; selected: root.selected; reachedByKeys: root.reachedByKeys; ruled: root.ruled }
    contentItem: Item {
        Icon {
            visible: root.icon.name !== ""
            anchors { left: parent.left; leftMargin: 20; verticalCenter: parent.verticalCenter }
            name: root.icon.name
            style: "duotone"
            size: 24
            color: root.selected ? Theme.primaryInk : root.icon.color
        }
        Row { id: lead; anchors { left: parent.left; leftMargin: 20; verticalCenter: parent.verticalCenter } }
        Label {
            id: label

            anchors { left: parent.left; leftMargin: root.nameStart; right: tail.left; rightMargin: 12; verticalCenter: parent.verticalCenter; verticalCenterOffset: root.note !== "" ? -2 - 9 * root.noteLines : 0 }
            text: root.text
            wrapMode: root.note === "" ? Text.Wrap : Text.NoWrap
            maximumLineCount: 2
            font: root.font
            color: root.textColor
            Accessible.ignored: true
        }
        TextMetrics { id: lastLine; font: below.font; text: root.noteEnd !== "" ? root.note.slice(root.note.lastIndexOf("\n") + 1) + root.noteEnd : "" }
        Label {
            id: below

            visible: text !== ""
            anchors { left: label.left; right: label.right; top: label.bottom; topMargin: 4 }
            text: lastLine.advanceWidth <= width ? root.note + root.noteEnd : root.note
            wrapMode: root.noteLines > 1 ? Text.Wrap : Text.NoWrap
            maximumLineCount: root.noteLines
            color: root.selected ? Theme.primaryInk : Theme.soft
        }
        Row { id: tail; anchors { right: note.left; rightMargin: root.warning !== "" ? 16 : 0; verticalCenter: parent.verticalCenter } }
        Label {
            id: note

            anchors { right: parent.right; rightMargin: 20; verticalCenter: parent.verticalCenter }
            width: Math.min(implicitWidth, 0.3 * root.width)
            text: root.warning
            wrapMode: Text.Wrap
            maximumLineCount: 2
            color: root.textColor
            Accessible.ignored: true
        }
        Icon { visible: root.selected; anchors { left: parent.left; leftMargin: 2; verticalCenter: parent.verticalCenter } name: "check"; style: "bold"; size: 14; color: Theme.primaryInk }
    }
}
