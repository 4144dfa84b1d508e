import QtQuick
import Talvoro.Documents
import Talvoro.Ui

/// A document in a list, with what can be done to it.
RecordRow {
    id: root

    readonly property bool isConfirmed: !!model.submittedAt
    readonly property bool isDeleted: !!model.deletedAt
    readonly property bool inPicker: rows !== null && rows.selection !== rows.list.selection ///< where it is only chosen
    readonly property var standing: isDeleted ? { text: qsTrId("deleted"), icon: "x-circle", color: Theme.bad }
        : !isConfirmed ? { text: qsTrId("draft"), icon: "note-pencil", color: Theme.warn }
        : model.isStray ? { text: qsTrId("bill deleted"), icon: "warning", color: Theme.warn }
        : !DocumentTypes.isBill(model.type) || model.total === 0 ? { text: qsTrId("submitted"), icon: "check-circle", color: Theme.good }
        : model.paid >= model.total ? { text: qsTrId("paid"), icon: "check-circle", color: Theme.good }
        : model.paid > 0 ? { text: qsTrId("partly paid"), icon: "hourglass-medium", color: Theme.warn }
        : { text: qsTrId("unpaid"), icon: "clock", color: Theme.warn }
    readonly property var offered: inPicker ? [] : DocumentActions.offered(isConfirmed, isDeleted)
    readonly property string author: qsTrId("by") + ": " + Translator.isolated(model.authorName)
    readonly property bool ofOne: rows?.where?.clients?.length === 1 ///< whose name stands above them all
    readonly property string party: model.clientName && !ofOne ? DocumentTypes.partyOf(model.type) + ": " + Translator.isolated(model.clientName) : ""
    readonly property bool stacked: tailRoom < 300 ///< the state stands below the sum
    readonly property bool confirmable: offered.includes("Confirm") ///< by a button in the place of its state

    onConfirmableChanged: if (!root.confirmable) root.takeFocusFrom(confirming)
    text: (model.title || DocumentTypes.labelOf(model.type)) + (model.number ? " (" + model.number + ")" : "")
    icon.name: DocumentTypes.iconOf(model.type)
    font.strikeout: isDeleted
    noteLines: width < 760 ? 2 : 1 // so that whose bill it is can be read
    noteEnd: party || model.toFundAccount ? "   -   " + author : ""
    note: {
        const times = [model.date ? Dates.formatDateTime(model.date, Translator.locale, "E yyyy/MM/dd a HH:mm") : ""]
        const parts = []
        if (root.party)
            parts.push(root.party)
        if (model.toFundAccount)
            parts.push(qsTrId("toFundAccount") + ": " + qsTrId(model.toFundAccount))
        if (parts.length === 0)
            parts.push(root.author)
        const line = root.stacked ? parts : times // that has room for the state
        if (root.confirmable)
            line.unshift(root.standing.text)
        return times.join("   -   ") + (noteLines > 1 ? "\n" : "   -   ") + parts.join("   -   ")
    }
    Accessible.description: [note + noteEnd, amount.visible ? qsTrId("total") + " " + Numbers.formatTrimmedDecimal(model.total) : "", root.confirmable ? "" : standing.text].filter(text => text !== "").join(", ")
    tail: [
        Grid {
            anchors.verticalCenter: parent.verticalCenter
            columns: root.stacked ? 1 : 2
            columnSpacing: 16
            rowSpacing: 4
            horizontalItemAlignment: Grid.AlignRight
            verticalItemAlignment: Grid.AlignVCenter

            Row {
                visible: DocumentTypes.canShowSum(root.model.type, root.inPicker)
                spacing: 4

                ReducedFigure {
                    id: amount

                    value: root.model.total
                    full: root.model.subtotal
                    places: 6
                    font { family: Theme.fontFamily; pixelSize: Theme.textSize; weight: Font.Bold }
                    color: root.selected ? Theme.primaryInk : Theme.ink
                    fullColor: root.selected ? Theme.primaryInk : Theme.bad
                }
                Label { anchors.verticalCenter: parent.verticalCenter; text: Theme.currencySign; color: root.selected ? Theme.primaryInk : Theme.soft; Accessible.ignored: true }
            }
            Row { // its state, or the way to the next one
                width: root.stacked && !root.confirmable ? implicitWidth : 112
                spacing: 6

                Button {
                    id: confirming

                    visible: root.confirmable
                    width: 112
                    text: qsTrId("confirm")
                    textColor: root.selected ? Theme.ink : Theme.good
                    edgeColor: Theme.good
                    onClicked: DocumentActions.confirm(root.model.id)
                }
                Icon { visible: !root.confirmable; name: root.standing.icon; color: state.color }
                Label { id: state; visible: !root.confirmable; text: root.standing.text; color: root.selected ? Theme.primaryInk : root.standing.color }
            }
        },
        MenuButton {
            function entries(): var {
                const id = root.model.id
                return [
                    { text: qsTrId("view_pdf"), icon: "eye", choose: () => DocumentActions.preview(id) },
                    { action: "Edit", text: qsTrId("edit"), icon: "pencil-simple", choose: () => DocumentActions.edit(id) },
                    { action: "Delete", text: qsTrId("delete"), icon: "trash", choose: () => DocumentActions.remove(id) },
                    { action: "Erase", text: qsTrId("delete forever"), icon: "trash", choose: () => DocumentActions.erase(id) },
                    { action: "Restore", text: qsTrId("restore"), icon: "clock-counter-clockwise", choose: () => DocumentActions.restore(id) },
                    { action: "Copy", text: qsTrId("copy & edit"), icon: "copy", choose: () => DocumentActions.copy(id) }
                ].filter(entry => !entry.action || root.offered.includes(entry.action))
            }

            visible: !root.inPicker
            anchors.verticalCenter: parent.verticalCenter
            icon.color: root.selected ? Theme.primaryInk : Theme.ink
        }
    ]
}
