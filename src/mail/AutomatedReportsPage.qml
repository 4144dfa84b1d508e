import Talvoro.Mail
import Talvoro.Session
import Talvoro.Ui

/// The reports that are sent by themselves, and the server that takes the mails.
ListPage {
    id: root

    readonly property real buttonWidth: width < 900 ? 96 : 128 ///< leaves room for the page's long name

    function askToTest() {
        const question = {
            title: qsTrId("Test Automated Reports"),
            text: qsTrId("This will send all active automated reports immediately for testing purposes. Continue?"),
            icon: "paper-plane-tilt",
            yes: qsTrId("send"),
            no: qsTrId("cancel")
        }
        Messages.ask(question, () => AutomatedReports.sendTest())
    }

    title: qsTrId("automatedReports")
    list: Session.lists.automatedReports
    view.emptyIcon: "paper-plane-tilt"
    actions: [
        ToolButton {
            width: root.buttonWidth
            text: qsTrId("Test")
            icon.name: "paper-plane-tilt"
            enabled: root.list.canAdd
            onClicked: root.askToTest()
        },
        ToolButton {
            width: root.buttonWidth
            text: qsTrId("mail server")
            icon.name: "envelope-simple"
            enabled: root.list.canEdit
            onClicked: {
                if (Mailer.changeable)
                    Forms.show("Mail/MailAccountForm", {})
                else
                    Messages.showErrorToast(qsTrId("no right to change the mail server"))
            }
        }
    ]
}
