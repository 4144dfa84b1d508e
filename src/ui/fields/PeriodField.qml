import QtQuick
import Talvoro.Ui

/// From when to when, either of which may stay open. Bind `from` and `to`, and follow `edited`.
Item {
    id: root

    property var from: null ///< a date, or null
    property var to: null
    property date firstDate: new Date(1970, 0, 1)
    property var lastDate: null ///< without one, up to now
    property int mode: DateTimeField.DateAndTime
    property string error: from && to && from >= to ? qsTrId("The period ends before it begins") : ""
    signal edited(from: var, to: var)

    readonly property bool inOneRow: width >= 440
    readonly property real fieldWidth: inOneRow ? (width - 12) / 2 : width

    width: (parent as SectionSlot)?.width ?? implicitWidth
    implicitWidth: 440
    implicitHeight: end.y + end.height

    DateTimeField {
        anchors { left: parent.left; top: parent.top }
        width: root.fieldWidth
        label: qsTrId("from")
        mode: root.mode
        firstDate: root.firstDate
        lastDate: root.lastDate
        value: root.from
        onEdited: value => root.edited(value, root.to)
    }
    DateTimeField {
        id: end

        anchors.right: parent.right
        y: root.inOneRow ? 0 : Theme.rowHeight + 12
        width: root.fieldWidth
        label: qsTrId("to")
        mode: root.mode
        firstDate: root.firstDate
        lastDate: root.lastDate
        value: root.to
        error: root.error
        onEdited: value => root.edited(root.from, value)
    }
}
