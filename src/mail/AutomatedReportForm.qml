import QtQuick
import Talvoro.Mail
import Talvoro.Session
import Talvoro.Ui

RecordForm {
    id: root

    readonly property var values: editor.values
    readonly property bool isScheduled: values.type !== "shiftBased"

    function dateOf(time: var): var {
        const parts = (time ?? "").split(":")
        return parts.length === 2 ? new Date(2000, 0, 1, Number(parts[0]), Number(parts[1])) : null
    }

    addTitle: qsTrId("add automatedReport")
    editTitle: qsTrId("edit automatedReport")
    iconName: "paper-plane-tilt"
    preset: ({ messageContent: qsTrId("automated_report_email_body") })

    FormChoice {
        key: "type"
        title: qsTrId("select automated report type")
        wide: true
        options: [{ text: qsTrId("scheduled reports"), icon: "clock", value: "scheduled" }, { text: qsTrId("shift based reports"), icon: "clock-counter-clockwise", value: "shiftBased" }]
        footer: Paragraph {
            readonly property var missing: AutomatedReports.missingIn(root.values)

            topPadding: 6
            anchors { left: parent.left; right: parent.right }
            text: (root.isScheduled ? qsTrId("send reports at specific times") : qsTrId("Send the reports when closing the shifts"))
                  + (missing.length > 0 ? "\n" + Translator.filled(qsTrId("report isn't sent without"), { missing: missing }) : "")
            color: Theme.soft
            font.pixelSize: Theme.controlSize
        }
    }
    FormText { key: "title"; title: qsTrId("automatedReport title"); mandatory: true }
    FormText { key: "description"; title: qsTrId("description") }
    FormPicker {
        key: "reports"
        title: qsTrId("select reports")
        list: Session.lists.reportKinds
        several: true
        byId: true
        footer: Paragraph {
            height: text === "" ? 0 : implicitHeight
            topPadding: 6
            anchors { left: parent.left; right: parent.right }
            text: AutomatedReports.refusal(root.values.reports ?? [])
            color: Theme.bad
        }
    }
    FormField {
        id: time

        visible: root.isScheduled
        key: "scheduleTime"
        title: qsTrId("schedule time")

        DateTimeField {
            mode: DateTimeField.Time
            hint: qsTrId("select time")
            firstDate: new Date(2000, 0, 1)
            lastDate: new Date(2000, 0, 1, 23, 59)
            value: root.dateOf(time.value)
            onEdited: value => time.edit(value ? Qt.formatTime(value, "HH:mm") : null)
        }
    }
    FormField {
        id: recipients

        key: "recipients"
        title: qsTrId("recipients")

        RecipientsField { recipients: recipients.value ?? []; onEdited: changed => recipients.edit(changed) }
    }
    FormText { key: "messageTitle"; title: qsTrId("Message Title") }
    FormTextArea { key: "messageContent"; title: qsTrId("Message Body"); hint: qsTrId("Enter Message Body Text"); minimumLines: 4; maximumLines: 8 }
    FormSwitch { key: "isActive"; title: qsTrId("enable/disable automatedReport"); yesText: qsTrId("active"); noText: qsTrId("inactive"); noTone: Theme.bad }
}
