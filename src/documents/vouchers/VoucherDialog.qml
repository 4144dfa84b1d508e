import QtQuick
import QtQuick.Templates as T
import Talvoro.Documents
import Talvoro.Ui

/// Makes a new voucher where another form needs one, and answers its record once it is saved.
Dialog {
    id: root

    property string type: "PaymentOut"
    property var client: null ///< whose payment it is, as a record
    property alias clientOffered: editor.clientOffered ///< an expense is on nobody's account
    property var toFundAccount: null ///< where a transfer goes to
    property string corrected ///< id of the payment that this one is to replace
    readonly property OpenDocument document: DocumentActions.begin(type)
    readonly property bool unsaved: document.changed && document.total > 0 ///< the first payment is there without anybody's doing
    readonly property bool clientMissing: clientOffered && document.hasClient && !document.client.id
    readonly property bool payable: opened && !clientMissing

    function leave() {
        if (root.document.busy) // whoever asked for the voucher has to hear of it
            return
        if (root.document.stored)
            root.answer(DocumentActions.recordOf(root.document))
        else
            root.close()
    }

    width: Math.min(1200, windowWidth - 32)
    height: Math.min(800, windowHeight - 32)
    closePolicy: T.Popup.NoAutoClose
    onUnsavedChanged: Forms.setUnsaved(root, root.unsaved)
    first: root.clientMissing ? editor.clientField : null
    onPayableChanged: {
        if (root.payable) // either leads to its amount
            root.corrected === "" ? root.document.payAsUsual() : root.document.correct(root.corrected)
    }
    Component.onCompleted: {
        if (root.client)
            root.document.client = root.client
        if (root.toFundAccount)
            root.document.toFundAccount = root.toFundAccount
    }

    Connections {
        target: root.document

        function onStateChanged() { if (root.document.confirmed) root.leave() }
    }
    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: heading.text
        Keys.onEscapePressed: root.unsaved ? Forms.leave(() => root.leave()) : root.leave()

        Heading {
            id: heading

            anchors { left: parent.left; leftMargin: 24; right: parent.right; rightMargin: 24; top: parent.top }
            height: Theme.toolbarHeight
            text: root.document.displayTitle
        }
        Rule { id: line; anchors { left: parent.left; right: parent.right; top: heading.bottom } }
        DocumentEditor { id: editor; anchors { left: parent.left; right: parent.right; top: line.bottom; bottom: parent.bottom } focus: true; inDialog: true; document: root.document; onCancelled: root.leave() }
    }
}
