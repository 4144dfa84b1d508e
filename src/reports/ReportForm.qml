import QtQuick
import Talvoro.Catalogue
import Talvoro.Documents
import Talvoro.Lists
import Talvoro.Printing
import Talvoro.Reports
import Talvoro.Session
import Talvoro.Ui

/// Asks what a report is about, and answers the values of its filter. What doesn't narrow this kind can't be changed.
DialogFrame {
    id: root

    required property string kind
    readonly property var about: Reports.form(kind)
    readonly property var offered: about.offered
    readonly property bool aboutExpenses: offered.expensesCategories
    readonly property var values: editor.values
    readonly property bool ofShift: !!values.shift

    component Choice: FormPicker { several: true; byId: true; addable: false }

    title: about.name
    iconName: "chart-bar"
    acceptText: qsTrId("show report")
    acceptEnabled: editor.valid
    onAccepted: root.answer(root.editor.values)

    editor: RecordEditor { preset: root.about.values }

    SectionFlow {
        width: parent.width
        columns: width >= 480 ? 2 : 1
        titlesInside: true
        leftPadding: 6 // in line with the title and the buttons
        rightPadding: 6

        Section {
            wide: true

            Paragraph { width: parent?.width ?? 0; text: qsTrId("Select the required filters to display the report"); color: Theme.soft; bottomPadding: 8 }
        }
        FormShift {
            id: shift

            wide: true
            addable: false
            onValueChanged: {
                if (!shift.value)
                    return
                root.editor.set("from", Session.lists.shifts.startOf(shift.value.id)) // to be seen
                root.editor.set("to", shift.value.endDate)
            }
        }
        FormPeriod { enabled: !root.ofShift }
        Choice { visible: !root.aboutExpenses; enabled: root.offered.clients; key: "clients"; title: qsTrId("clients"); list: Session.lists.clients }
        Choice { key: "users"; title: qsTrId("users"); list: Session.lists.users }
        Choice { visible: !root.aboutExpenses; enabled: root.offered.items; key: "items"; title: qsTrId("items"); list: Session.lists.items }
        Choice { visible: !root.aboutExpenses; enabled: root.offered.groups; key: "groups"; title: qsTrId("groups"); list: Session.lists.itemGroups }
        FormTags { visible: !root.aboutExpenses; enabled: root.offered.tags; key: "tags"; title: qsTrId("tags"); suggest: (typed, found) => knownTags.find(typed, found) }
        Choice { visible: !root.aboutExpenses; enabled: root.offered.types; key: "types"; title: qsTrId("document types"); list: Session.lists.documentTypes }
        Choice { visible: !root.aboutExpenses; enabled: root.offered.ids; key: "ids"; title: qsTrId("bills"); list: Session.lists.documents; where: ({ types: ["Sale", "SaleReturn"] }); nameOf: record => DocumentTypes.titleOf(record) }
        Choice { visible: root.aboutExpenses; key: "expensesCategories"; title: qsTrId("categories"); list: Session.lists.expenseCategories }
        Section { PaperFormatField { formats: PaperFormats {} } }
    }
    FormSwitch { visible: root.about.option !== ""; wide: true; key: "option"; title: root.about.option; yesText: qsTrId("yes"); noText: qsTrId("no") }

    TagSuggestions { id: knownTags }
}
