pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The customers and suppliers, and beside them the documents of the one who was selected last.
ListPage {
    id: root

    property string current

    /// Whatever its user has looked at them in the last time.
    function beginAsList() { if (root.visible) root.list.viewType = "list" }

    title: qsTrId("suppliers & customers")
    list: Session.lists.clients
    several: false
    besideOpen: false
    besideShare: width < 1500 ? 0.44 : 0.6 // names need room beside what can be done at once
    beside: ComponentLoader { anchors { fill: parent; leftMargin: 1 } component: root.besideOpen ? documents : null }
    onCurrentChanged: if (root.current === "") root.besideOpen = false
    onVisibleChanged: root.beginAsList()
    Component.onCompleted: root.beginAsList()

    Timer { // later, so that the second click of two comes to the client, too
        interval: Application.styleHints.mouseDoubleClickInterval
        running: root.current !== "" && !root.besideOpen && Session.rights.canShowDocuments === true
        onTriggered: root.besideOpen = true
    }
    Component { id: documents; SomeDocuments { where: ({ clients: [root.current] }) } }
    RightClick {
        onTapped: point => {
            if (menu.entries.length > 0)
                menu.openAtPointer(parent, point.position)
        }
    }
    Menu {
        id: menu

        entries: {
            const entries = []
            if (Session.lists.clients.canAdd)
                entries.push({ text: qsTrId("add client"), icon: "user-plus", choose: () => Forms.open(Session.lists.clients, "") })
            if (Session.lists.documents.canAdd)
                entries.push({ text: qsTrId("paymentIn"), icon: "arrow-down-left", choose: () => Forms.show("Documents/VoucherDialog", { type: "PaymentIn" }) },
                             { text: qsTrId("paymentOut"), icon: "arrow-up-right", choose: () => Forms.show("Documents/VoucherDialog", { type: "PaymentOut" }) })
            return entries
        }
    }
    Connections {
        target: Session.lists.clients.selection

        function onChanged() { root.current = Session.lists.clients.selection.ids[0] ?? root.current }
    }
    Connections {
        target: Session.lists.clients

        function onRemoved(ids: var) { if (ids.includes(root.current)) root.current = "" }
    }
}
