pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// From when to when, either of which may stay open: whole days, unless somebody chooses other times. Bind `from` and `to`, and follow
/// `edited`.
Item {
    id: root

    property var from: null ///< a date, or null
    property var to: null   ///< the same; the minute that is chosen belongs to the period
    property string displayFormat: "yMd jm"
    readonly property string error: from && to && from > to ? qsTrId("The period ends before it begins") : ""
    signal edited(from: var, to: var)

    readonly property bool inOneRow: width >= 440

    component Bound: DateTimeField {
        width: root.inOneRow ? (root.width - 12) / 2 : root.width
        firstDate: new Date(1970, 0, 1)
        displayFormat: root.displayFormat
    }

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 440
    implicitHeight: end.y + end.height

    Bound {
        anchors { left: parent.left; top: parent.top }
        label: qsTrId("from")
        initialDate: Dates.startOfDay(new Date())
        value: root.from
        onEdited: value => root.edited(value, root.to)
    }
    Bound {
        id: end

        anchors.right: parent.right
        y: root.inOneRow ? 0 : Theme.rowHeight + 12
        label: qsTrId("to")
        initialDate: Dates.endOfDay(new Date())
        value: root.to
        error: root.error
        onEdited: value => root.edited(root.from, value && new Date(value.getTime() + 59999))
    }
}
