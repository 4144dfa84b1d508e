import QtQuick

/// A field whose value is chosen elsewhere: pressing it (`clicked`) opens a list, a calendar or the like. It shows `text`, behind
/// an icon when `icon.name` is set.
ButtonBase {
    id: root

    property alias label: frame.label
    property alias hint: frame.hint
    property alias error: frame.error
    property alias name: frame.name
    property alias lead: lead.data ///< more before the text
    property alias tail: tail.data ///< buttons before the opener's icon
    property string openerIcon: "caret-down"
    property bool clearable: false
    signal cleared()

    width: frame.naturalWidth
    implicitWidth: frame.implicitWidth
    implicitHeight: frame.implicitHeight + bottomInset
    bottomInset: frame.errorHeight
    font.pixelSize: Theme.textSize
    Accessible.name: frame.name
    Accessible.description: text
    Keys.onDownPressed: root.clicked()
    Keys.onDeletePressed: if (root.clearable && root.text !== "") root.cleared()

    background: FieldFrame {
        id: frame

        control: root
        filled: root.text !== ""
        tailWidth: tailRow.width
    }
    contentItem: Item {
        Row {
            id: lead

            anchors { left: parent.left; leftMargin: 12 }
            y: (Theme.rowHeight - height) / 2

            Icon { visible: root.icon.name !== ""; name: root.icon.name; color: root.icon.color }
        }
        Label {
            anchors { left: lead.right; leftMargin: lead.width > 0 ? 8 : 0; right: tailRow.left }
            height: Theme.rowHeight
            text: root.text
            font: root.font
            color: root.enabled ? Theme.ink : Theme.soft
            Accessible.ignored: true
        }
        Row {
            id: tailRow

            anchors { right: parent.right; rightMargin: 4 }
            height: Theme.rowHeight

            Row { id: tail; anchors.verticalCenter: parent.verticalCenter }
            IconButton {
                visible: root.clearable && root.text !== "" && root.enabled
                height: Theme.rowHeight
                focusPolicy: Qt.NoFocus
                icon { name: "x"; color: Theme.soft }
                text: qsTrId("clear")
                onClicked: root.cleared()
            }
            Item {
                visible: root.openerIcon !== "" && (!root.clearable || root.text === "")
                width: Theme.controlHeight
                height: parent.height

                Icon { anchors.centerIn: parent; name: root.openerIcon; color: root.enabled ? Theme.ink : Theme.soft }
            }
        }
    }
}
