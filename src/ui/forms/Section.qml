import QtQuick

/// One field of a form with its title above and a footer below. A field in it fills the width and needs no label.
Item {
    id: root

    property string title
    property bool starred: false ///< can't be left empty
    property bool wide: false ///< takes the whole width of a form that sets its sections in pairs
    property real maximumWidth: Infinity
    default property alias field: slot.data
    property alias footer: footer.data

    readonly property SectionFlow form: parent as SectionFlow
    readonly property bool titleInside: form?.titlesInside ?? false

    function settle() { column.forceLayout() } ///< with its title, which else is placed with the next picture

    width: form ? form.sectionWidth(wide) : parent ? parent.width : 0
    implicitHeight: column.implicitHeight + (titleInside ? 12 : 24)

    Column {
        id: column

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: root.titleInside ? 6 : 12 }

        Label {
            id: heading

            visible: root.title !== "" && !root.titleInside
            anchors { left: parent.left; right: parent.right }
            text: root.title
            wrapMode: Text.Wrap
            font.weight: Font.Bold
            bottomPadding: 8

            Label { visible: root.starred; anchors { left: parent.left; leftMargin: heading.contentWidth + 4 } text: "*"; font: heading.font; color: Theme.bad; Accessible.ignored: true }
        }
        Item { width: 1; height: 5; visible: !root.titleInside }
        SectionSlot {
            id: slot

            anchors.left: parent.left
            width: Math.min(parent.width, root.maximumWidth)
            title: root.title
            titleShown: root.title !== "" && !root.titleInside
        }
        Item { id: footer; anchors { left: parent.left; right: parent.right } implicitHeight: children[0]?.visible ? children[0].y + children[0].height : 0 }
    }
}
