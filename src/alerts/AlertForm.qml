import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

RecordForm {
    id: root

    readonly property var values: editor.values
    readonly property bool byValue: values.type === "valueBased"
    readonly property string attachedTo: values.referenceType ?? ""
    readonly property var categories: byValue ? ["stockLevel", "debitLevel", "custom"] : ["expiration", "paymentDue", "custom"]
    readonly property var lists: ({ item: Session.lists.items, client: Session.lists.clients, bill: Session.lists.documents })
    /// By value an own alert knows only from what it is attached to which value that is.
    readonly property var attachable: (!byValue ? ["", "item", "client", "bill"] : ({ stockLevel: ["", "item"], debitLevel: ["", "client"] })[values.category] ?? ["item", "client"])
        .filter(kind => kind === "" || lists[kind].canShow)

    function choices(names: var): var { return names.map(name => ({ text: qsTrId(name || "none"), value: name })) }
    function attachTo(kind: string) {
        if (kind === root.attachedTo)
            return
        root.editor.set("referenceIds", [])
        root.editor.set("referenceType", kind || null)
    }
    function chooseCategory(category: string) {
        root.editor.set("category", category)
        if (!root.attachable.includes(root.attachedTo))
            root.attachTo("")
    }

    addTitle: qsTrId("add alert")
    editTitle: qsTrId("edit alert")
    iconName: "bell-ringing"

    FormText { key: "title"; title: qsTrId("alert title"); mandatory: true }
    FormText { key: "description"; title: qsTrId("description") }
    FormField {
        id: type

        key: "type"
        title: qsTrId("alert type")

        ChoiceBar {
            options: root.choices(["timeBased", "valueBased"])
            value: type.value
            onChosen: value => {
                type.edit(value)
                root.chooseCategory(root.categories.includes(root.values.category) ? root.values.category : "custom")
                time.touched = true
                limit.touched = true
            }
        }
    }
    FormField {
        id: category

        key: "category"
        title: qsTrId("category")

        ChoiceBar { options: root.choices(root.categories); value: category.value; onChosen: value => root.chooseCategory(value) }
    }
    FormField {
        id: time

        visible: !root.byValue
        key: "triggerDate"
        title: qsTrId("trigger date and time")
        mandatory: !root.byValue

        DateTimeField {
            hint: qsTrId("select date and time")
            displayFormat: "E yyyy/MM/dd a HH:mm"
            firstDate: new Date(2020, 0, 1)
            lastDate: new Date(3650, 0, 1, 23, 59)
            value: time.value ? new Date(time.value) : null
            error: time.error
            onEdited: value => time.edit(value)
        }
    }
    FormNumber { id: limit; visible: root.byValue; key: "triggerValue"; title: qsTrId("trigger value"); mandatory: root.byValue; decimals: 3 }
    FormField {
        id: reference

        key: "referenceType"
        title: qsTrId("attach to reference")
        mandatory: !root.attachable.includes("")
        footer: Label { visible: reference.problem !== ""; width: parent.width; topPadding: 4; text: reference.problem; color: Theme.bad }

        ChoiceBar { options: root.choices(root.attachable); value: root.attachedTo; onChosen: value => root.attachTo(value) }
    }
    FormPicker {
        visible: root.attachedTo !== ""
        key: "referenceIds"
        mandatory: reference.mandatory && root.attachedTo !== ""
        title: root.attachedTo === "client" ? qsTrId("clients") : root.attachedTo === "bill" ? qsTrId("documents") : qsTrId("items")
        list: root.lists[root.attachedTo] ?? Session.lists.items
        needed: false
        nameOf: record => root.attachedTo === "bill" ? DocumentTypes.titleOf(record) : list.titleOf(record)
        where: root.attachedTo === "bill" ? ({ deleteStatus: "undeleted" }) : ({})
        several: true
        byId: true
    }
    FormSwitch { key: "isActive"; title: qsTrId("enable/disable alert"); yesText: qsTrId("active"); noText: qsTrId("inactive"); noTone: Theme.bad }
}
