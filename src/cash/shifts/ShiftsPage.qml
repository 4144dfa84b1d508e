pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The closed shifts, and beside them what the selected one came to, or the open one, which is closed here.
Page {
    id: root

    readonly property var shifts: Session.lists.shifts
    readonly property string selected: shifts.selection.ids[0] ?? ""
    readonly property bool summaryShown: Session.rights.canShowShiftsDetails === true

    title: qsTrId("shifts")
    note: root.selected !== "" && root.shifts.canClose ? qsTrId("closed shift selected") : "" // why the button rests
    actions: ToolButton {
        text: qsTrId("Closing the shift")
        icon.name: "lock"
        enabled: root.shifts.canClose && !root.shifts.closing && root.selected === ""
        onClicked: root.shifts.closeShift()
    }

    RecordsView {
        id: view

        anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
        width: root.summaryShown ? Math.max(352, Math.min(480, Math.floor(parent.width * 0.4))) : parent.width
        focus: visible
        list: root.shifts
        several: false
        filters: root.shifts.where
        onFiltersChosen: filters => root.shifts.where = filters
        onOpened: id => {
            root.shifts.selection.ids = [id] // the first of two clicks may have ended that
            Forms.open(root.shifts, id)
        }
    }
    Rule { id: line; visible: root.summaryShown; anchors { left: view.right; top: parent.top; bottom: parent.bottom } }
    ComponentLoader {
        anchors { left: line.right; right: parent.right; top: parent.top; bottom: parent.bottom }
        component: root.summaryShown ? summary : null
    }
    Connections {
        target: root.shifts
        enabled: root.visible

        function onRemoved() { Messages.showSuccessToast(qsTrId("deleted successfully")) }
    }
    Component { id: summary; ShiftSummary { end: root.selected === "" ? "" : root.shifts.record(root.selected).endDate ?? "" } }
}
