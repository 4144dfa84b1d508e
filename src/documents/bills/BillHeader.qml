pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// What a document says above its lines or payments. A click on its name opens and closes it.
FocusScope {
    id: root

    required property OpenDocument document
    property bool clientOffered: true
    readonly property Item clientField: client.count > 0 ? client.itemAt(0) : null
    /// What the document is called here.
    readonly property var words: document.isBill ? { header: qsTrId("bill header"), date: qsTrId("bill date") }
        : document.isVoucher ? { header: qsTrId("voucher header"), date: qsTrId("voucher date") }
        : document.isCount ? { header: qsTrId("count header"), date: qsTrId("count date") }
        : { header: qsTrId("document header"), date: qsTrId("document date") }
    readonly property int columns: width >= 900 ? 3 : width >= 560 ? 2 : 1
    readonly property real openHeight: name.height + fields.height + 16

    implicitHeight: document.headerExpanded ? openHeight : name.height

    component Day: DateTimeField {
        width: fields.fieldWidth
        firstDate: new Date(1970, 0, 1)
        enabled: root.document.editable
    }

    ButtonBase {
        id: name

        anchors { left: parent.left; right: parent.right }
        implicitHeight: Theme.controlHeight
        text: root.words.header
        onClicked: root.document.headerExpanded = !root.document.headerExpanded

        background: Item {
            HoverFace { control: name; anchors.fill: parent }
            FocusRing { control: name; gap: -4 }
        }
        contentItem: Item {
            Icon { id: caret; anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter } name: root.document.headerExpanded ? "caret-up" : "caret-down"; color: Theme.soft }
            Label { anchors { left: caret.right; leftMargin: 8; verticalCenter: parent.verticalCenter } text: name.text; font.weight: Font.Bold; Accessible.ignored: true }
        }
    }
    Flow {
        id: fields

        readonly property int fieldWidth: Math.floor((width - (root.columns - 1) * spacing) / root.columns)

        visible: root.document.headerExpanded
        anchors { left: parent.left; right: parent.right; top: name.bottom; leftMargin: 16; rightMargin: 16; topMargin: 8 }
        spacing: 12

        TextField { focus: true; width: fields.fieldWidth; label: qsTrId("title"); text: root.document.title; enabled: root.document.editable; onTextEdited: root.document.title = text }
        TextField { width: fields.fieldWidth; label: qsTrId("external number"); text: root.document.externalNumber; enabled: root.document.editable; onTextEdited: root.document.externalNumber = text }
        Repeater {
            id: client

            model: root.clientOffered && root.document.hasClient ? 1 : 0

            RecordPicker {
                width: fields.fieldWidth
                label: root.document.partyLabel
                list: Session.lists.clients
                needed: true
                enabled: root.document.editable
                records: root.document.client.id ? [root.document.client] : []
                onPicked: records => root.document.client = records[0] ?? {}
            }
        }
        Repeater {
            model: root.document.hasDestination ? 1 : 0

            RecordPicker {
                width: fields.fieldWidth
                label: qsTrId("inventory")
                list: Session.lists.inventories
                enabled: root.document.editable
                clearable: false
                records: root.document.inventory.id ? [root.document.inventory] : []
                onPicked: records => root.document.inventory = records[0] ?? {}
            }
        }
        Repeater {
            model: root.document.hasToFundAccount ? 1 : 0

            RecordPicker {
                width: fields.fieldWidth
                label: qsTrId("toFundAccount")
                list: Session.lists.fundAccounts
                enabled: root.document.editable
                clearable: false
                records: root.document.toFundAccount.id ? [root.document.toFundAccount] : []
                onPicked: records => root.document.toFundAccount = records[0] ?? {}
            }
        }
        Day { label: root.words.date; mode: DateTimeField.Date; value: root.document.date ?? null; onEdited: value => root.document.date = value }
        Day { visible: !root.document.isVoucher; label: qsTrId("stock date"); value: root.document.inventoryDate ?? null; onEdited: value => root.document.inventoryDate = value }
    }
}
