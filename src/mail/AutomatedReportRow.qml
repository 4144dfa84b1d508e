pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Mail
import Talvoro.Ui

/// An automated report in the list: when it is sent, and what.
RecordRow {
    id: root

    readonly property bool isScheduled: model.type === "scheduled"

    implicitHeight: 76
    icon.name: isScheduled ? "clock" : "clock-counter-clockwise"
    font.weight: Font.Bold
    note: model.reports?.length > 0 ? " " : "" // the place of the kinds below
    warning: {
        const reason = AutomatedReports.waiting[root.model.id]
        if (reason)
            return reason
        const values = { type: root.model.type, reports: root.model.reports, scheduleTime: root.model.scheduleTime, recipients: root.model.recipients }
        return root.model.warning || (AutomatedReports.missingIn(values).length > 0 ? qsTrId("report is never sent") : "")
    }
    tail: Label {
        text: root.isScheduled ? root.model.scheduleTime ?? qsTrId("no schedule time") : qsTrId("shiftBased")
        color: root.selected ? Theme.primaryInk : Theme.soft
    }

    Flow { // whose later lines are out of sight: no name is cut
        id: kinds

        anchors { left: parent.left; leftMargin: 60; bottom: parent.bottom; bottomMargin: 10 }
        width: root.textWidth
        height: 22
        clip: true
        spacing: 4

        Repeater {
            model: root.model.reports

            Rectangle {
                id: chip

                required property string modelData

                width: label.implicitWidth + 12
                height: kinds.height
                radius: Theme.controlRadius
                color: Theme.tint

                Label { id: label; anchors.centerIn: parent; text: qsTrId(chip.modelData); font.pixelSize: 11; color: Theme.ink }
            }
        }
    }
}
