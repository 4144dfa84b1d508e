import QtQuick

/// The sections of a form, to be scrolled where they are higher than their place.
ScrollArea {
    id: root

    property alias editor: flow.editor
    property int pairedFrom: 900 ///< the width from which on they stand in pairs
    property real sectionWidth: 560 ///< at most
    readonly property alias flow: flow
    default property alias sections: flow.data

    contentHeight: flow.height + 24

    SectionFlow {
        id: flow

        anchors { left: parent.left; leftMargin: 12; top: parent.top; topMargin: 12 }
        paired: root.width >= root.pairedFrom
        width: Math.min(columns * root.sectionWidth, root.width - 24)
    }
}
