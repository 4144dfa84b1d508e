import QtQuick

/// Two fields that share a line where it is `wide` enough, and stand under each other where not.
Grid {
    id: root

    property bool wide: width >= 480
    property alias first: firstSlot.data
    property alias second: secondSlot.data

    readonly property real share: wide ? (width - spacing) / 2 : width

    width: (parent as SectionSlot)?.width ?? implicitWidth
    columns: wide ? 2 : 1
    spacing: 12

    SectionSlot { id: firstSlot; width: root.share }
    SectionSlot { id: secondSlot; width: root.share }
}
