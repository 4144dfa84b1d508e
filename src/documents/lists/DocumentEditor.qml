pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Edits an open document: on one side what can be put into it, on the other the document, and below it what to do with it.
FocusScope {
    id: root

    required property OpenDocument document
    property bool inDialog: false ///< where messages find their own room
    property bool clientOffered: true ///< in a voucher
    property bool sideWanted: !document.isVoucher && document.lineCount === 0 ///< where there is room for one of the two only
    readonly property bool roomy: width >= 900
    readonly property var offered: DocumentActions.offered(false, false)
    readonly property bool maySave: document.stored ? offered.includes("Edit") : Session.lists.documents.canAdd
    readonly property bool mayStay: maySave || (document.stored && !document.changed) ///< it is stored as it is here, or can be
    readonly property bool mayConfirm: mayStay && offered.includes("Confirm")
    readonly property Item clientField: (body.item as VoucherBody)?.clientField ?? null
    signal cancelled()

    /// A new one begins with what to put in.
    function begin() {
        if (root.roomy && (root.document.isVoucher ? root.document.payments : root.document.lines).rowCount() === 0)
            side.focus = true
    }

    Component.onCompleted: root.begin()
    onRoomyChanged: root.begin() // a dialog gives it no size before it opens

    ComponentLoader {
        id: side

        visible: root.roomy || root.sideWanted
        anchors { left: parent.left; top: parent.top; bottom: root.roomy ? parent.bottom : news.top }
        width: root.roomy ? Math.floor(parent.width * (root.document.isVoucher ? 0.25 : 0.3)) : parent.width
        component: root.document.isVoucher ? methods : items
    }
    MessageRoom { id: news; visible: !root.inDialog && (root.document.isVoucher || (!root.roomy && root.sideWanted)); anchors { left: foot.left; right: parent.right; bottom: foot.top; leftMargin: 8; rightMargin: 8 } }
    ScanTarget { view: side.visible || root.document.isVoucher ? null : root; onScanned: (code, whole) => (side.item as DocumentItems).scan(code, whole) }
    Rule { id: line; visible: root.roomy; anchors { left: side.right; top: parent.top; bottom: parent.bottom } }
    Column {
        id: remarks

        anchors { left: root.roomy ? line.right : parent.left; right: parent.right; top: parent.top }
        visible: root.roomy || !root.sideWanted

        Remark { text: root.document.copyNote }
        Remark { text: root.mayConfirm ? "" : root.mayStay ? qsTrId("counts once somebody else confirms it") : qsTrId("no permission") }
    }
    ComponentLoader {
        id: body

        visible: root.roomy || !root.sideWanted
        anchors { left: root.roomy ? line.right : parent.left; right: parent.right; top: remarks.bottom; bottom: news.top }
        focus: true
        component: root.document.isVoucher ? voucher : bill
    }
    Item {
        id: foot

        anchors { left: root.roomy ? line.right : parent.left; right: parent.right; bottom: parent.bottom }
        height: 72

        Rule { anchors { left: parent.left; right: parent.right; top: parent.top } }
        Button { // first, because Tab leads here from the last field
            id: confirm

            anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            kind: Button.Main
            text: qsTrId("confirm")
            icon.name: "check"
            enabled: root.document.editable && root.mayConfirm
            busy: root.document.busy
            implicitHeight: Theme.rowHeight
            onClicked: DocumentActions.confirmOpen(root.document)
        }
        Button {
            id: save

            anchors { right: confirm.left; rightMargin: 12; verticalCenter: parent.verticalCenter }
            text: qsTrId("Temporary save")
            icon.name: "floppy-disk"
            textColor: Theme.warn
            edgeColor: Theme.warn
            enabled: root.document.editable && root.maySave
            implicitHeight: Theme.rowHeight
            onClicked: DocumentActions.saveOpen(root.document)
        }
        Button {
            anchors { right: save.left; rightMargin: 12; verticalCenter: parent.verticalCenter }
            text: qsTrId("cancel")
            enabled: !root.document.busy
            implicitHeight: Theme.rowHeight
            onClicked: root.cancelled()
        }
        Row {
            id: papers

            readonly property bool iconsOnly: root.width < 1040

            anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter }
            spacing: 8

            component Paper: Button { kind: Button.Quiet; text: papers.iconsOnly ? "" : name; property string name; Accessible.name: name; implicitHeight: Theme.rowHeight }

            Button {
                visible: !root.roomy
                implicitHeight: Theme.rowHeight
                icon.name: root.sideWanted ? DocumentTypes.iconOf(root.document.type) : root.document.isVoucher ? "credit-card" : "package"
                text: root.sideWanted ? root.document.displayTitle + (root.document.lineCount > 0 ? " (" + root.document.lineCount + ")" : "") : root.document.isVoucher ? qsTrId("payment methods") : qsTrId("items")
                onClicked: root.sideWanted = !root.sideWanted
            }
            Paper { name: qsTrId("Print Preview"); icon.name: "eye"; onClicked: DocumentActions.previewOpen(root.document) }
            Paper { name: qsTrId("print"); icon.name: "printer"; onClicked: DocumentActions.printOpen(root.document) }
        }
    }

    Component { id: methods; VoucherMethods { focus: true; document: root.document; onChosen: root.sideWanted = false } }
    Component { id: voucher; VoucherBody { focus: true; document: root.document; clientOffered: root.clientOffered } }
    Component { id: items; DocumentItems { focus: true; document: root.document } }
    Component { id: bill; BillEditorBody { focus: true; document: root.document } }
}
