import QtQuick
import Talvoro.Catalogue
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The items that can be put into a document.
FocusScope {
    id: root

    required property OpenDocument document
    readonly property OpenDocuments opened: Session.lists.documents.opened

    function scan(code: string, whole: string) { browser.scan(code, whole) }

    Button {
        id: adding

        visible: Session.lists.items.canAdd
        anchors { left: parent.left; right: parent.right; top: parent.top; leftMargin: 8; rightMargin: 8 }
        height: visible ? Theme.toolbarHeight : 0
        kind: Button.Quiet
        icon.name: "plus"
        text: qsTrId("add item")
        onClicked: Forms.open(Session.lists.items, "", null)
    }
    Rule { id: line; anchors { left: parent.left; right: parent.right; top: adding.bottom } }
    ItemsBrowser {
        id: browser

        anchors { left: parent.left; right: parent.right; top: line.bottom; bottom: parent.bottom }
        focus: true
        enabled: root.document.editable
        place: "AddEditDocument"
        selecting: false
        groupsEditable: true
        where: ({ hideServices: !root.document.isBill, onlySalable: root.document.type === "Sale" })
        scanner.onBegun: scan => root.opened.expectItem(scan, browser.scanner)
        scanner.onEnded: scan => root.opened.expectNoMore(scan)
        onPicked: (item, scan) => root.opened.addItem(item, scan)
    }
}
