pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The lines of an open document, each with buttons to change it. A click marks a line, a double click or Enter opens it; +, - and
/// Delete do what the buttons do. The names get the room: where it is scarce, the rarer buttons wait in a menu.
RecordTable {
    id: root

    required property OpenDocument document
    property bool roomy: true ///< high rows
    readonly property bool wide: width >= 760
    readonly property int buttonWidth: wide ? 44 : width > 540 ? 36 : 32
    readonly property int countWidth: wide ? 56 : 44
    readonly property bool showsPrices: document.isBill && (!document.isPurchase || Session.rights.canShowCostPrices)

    rows: root.document.lines
    rowHeight: roomy ? 60 : Theme.rowHeight
    minimumWidth: 500
    onChosen: row => root.document.toggleSelected(row)
    onOpened: row => root.document.editLine(root.document.lineAt(row))
    Keys.onPressed: event => {
        const line = root.document.editable ? root.document.lineAt(root.view.currentIndex) : ""
        event.accepted = line !== "" && [Qt.Key_Plus, Qt.Key_Minus, Qt.Key_Delete].includes(event.key)
        if (!event.accepted)
            return
        if (event.key === Qt.Key_Plus)
            root.document.increase(line)
        else if (event.key === Qt.Key_Minus)
            root.document.decrease(line)
        else
            root.document.removeLine(line)
    }

    function offer(button: Item, line: string) {
        const entries = [{ text: qsTrId("edit"), icon: "pencil-simple", choose: () => root.document.editLine(line) },
                         { text: qsTrId("delete"), icon: "trash", choose: () => root.document.removeLine(line) }]
        const menu = root._menu.createObject(root, { entries: entries }) as Menu
        menu.openAt(button)
    }

    readonly property Component _menu: Component { Menu { id: opened; onClosed: opened.destroy(1000) } } // what was chosen runs after the closing
    property real _heightBefore: 0
    readonly property Connections _room: Connections {
        target: root.view

        function onHeightChanged() { // by messages below: the line that was last touched stays in view
            const [view, line] = [root.view, root.view.currentItem]
            if (line && line.y >= view.contentY && line.y + line.height <= view.contentY + root._heightBefore)
                view.positionViewAtIndex(view.currentIndex, ListView.Contain)
            root._heightBefore = view.height
        }
    }
    readonly property Connections _edits: Connections {
        target: root.document

        function onLineTouched(row: int) {
            root.view.forceLayout()
            root.view.currentIndex = row // in view, and where the keys go on
        }
    }

    /// What something comes to; with a discount the full amount stands above it, struck through.
    component Amounts: TableColumn {
        id: amounts

        property string full
        property bool bold: false

        width: root.wide ? 104 : root.width > 540 ? 80 : 70
        centred: true

        cell: Component {
            TableCell {
                id: amount

                ReducedFigure {
                    anchors.centerIn: parent
                    value: amount.value ?? 0
                    full: amount.record?.[amounts?.full] ?? 0
                    font { pixelSize: root.wide ? Theme.textSize : Theme.controlSize; weight: amounts.bold ? Font.Bold : Font.Normal }
                    color: reduced && !amount.selected ? Theme.good : amount.color
                    fullColor: amount.selected ? amount.color : Theme.bad
                }
            }
        }
    }
    component Act: IconButton { size: root.buttonWidth; height: root.rowHeight; enabled: root?.document.editable ?? false; opacity: root?.document.locked ? 0 : 1; hoverEnabled: opacity > 0; focusPolicy: Qt.NoFocus }

    TableColumn {
        title: "#"
        width: root.wide ? 36 : 28
        shown: Session.settings.numberItemsInReports

        TableCell { id: number; Label { anchors.centerIn: parent; text: number.index + 1; font { pixelSize: Theme.controlSize; weight: Font.Bold } color: number.selected ? number.color : Theme.soft } }
    }
    TableColumn {
        key: "name"
        title: qsTrId("name")

        TableCell {
            id: name

            readonly property string notes: record?.notes ?? ""

            Column {
                anchors { left: parent.left; right: parent.right; leftMargin: 8; rightMargin: 8; verticalCenter: parent.verticalCenter }

                Label {
                    id: words

                    width: parent.width
                    height: name.notes === "" ? name.height - 4 : undefined
                    text: name.value ?? ""
                    fontSizeMode: name.notes === "" ? Text.Fit : Text.FixedSize // before a cut
                    minimumPixelSize: Theme.hintSize
                    color: name.color
                    wrapMode: Text.Wrap
                    maximumLineCount: name.notes === "" ? 3 : root?.roomy ? 2 : 1
                }
                Label { visible: name.notes !== ""; width: parent.width; text: name.notes; font.pixelSize: Theme.hintSize; color: name.color; wrapMode: Text.Wrap; maximumLineCount: root?.roomy && words.lineCount < 2 ? 2 : 1 }
            }
        }
    }
    TableColumn {
        key: "inventory"
        title: qsTrId("inventory")
        shown: !root.document.isBill
        share: 0.5

        function textOf(value: var): string { return qsTrId(value ?? "") }
    }
    TableColumn {
        key: "quantity"
        title: qsTrId("qty")
        centred: true
        width: 2 * root.buttonWidth + root.countWidth * (root.document.isCount ? 2 : 1)

        TableCell {
            id: quantity

            Row {
                anchors.centerIn: parent

                Act { icon { name: "minus"; color: quantity.color } iconStyle: "bold"; text: "-"; onClicked: root.document.decrease(quantity.record.id) }
                Figure { visible: root?.document.isCount === true && quantity.record?.stock !== undefined; anchors.verticalCenter: parent.verticalCenter; value: quantity.record?.stock ?? 0; places: 1; decimals: 3; struck: true; font { pixelSize: Theme.controlSize; weight: Font.Bold } color: quantity.selected ? quantity.color : Theme.bad }
                Label {
                    anchors.verticalCenter: parent.verticalCenter
                    width: root?.countWidth ?? 0
                    text: Translator.isolated(Numbers.formatTrimmedDecimal(quantity.value ?? 0, 3))
                    horizontalAlignment: Text.AlignHCenter
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 8
                    font { pixelSize: Theme.textSize; weight: Font.Bold }
                    color: quantity.color
                }
                Act { icon { name: "plus"; color: quantity.color } iconStyle: "bold"; text: "+"; onClicked: root.document.increase(quantity.record.id) }
            }
        }
    }
    Amounts { key: "netPrice"; full: "price"; title: qsTrId("price"); shown: root.showsPrices }
    Amounts { key: "netSum"; full: "sum"; title: qsTrId("sum"); shown: root.showsPrices; bold: true }
    TableColumn {
        title: root.wide ? qsTrId("actions") : ""
        width: (root.wide ? 2 : 1) * root.buttonWidth
        centred: true

        TableCell {
            id: actions

            Row {
                Act { visible: root?.wide ?? false; icon { name: "pencil-simple"; color: actions.color } text: qsTrId("edit"); onClicked: root.document.editLine(actions.record.id) }
                Act { visible: root?.wide ?? false; icon { name: "trash"; color: actions.selected ? actions.color : Theme.bad } text: qsTrId("delete"); onClicked: root.document.removeLine(actions.record.id) }
                Act { id: more; visible: !(root?.wide ?? true); icon { name: "dots-three-vertical"; color: actions.color } text: qsTrId("show_menu"); onClicked: root.offer(more, actions.record.id) }
            }
        }
    }
}
