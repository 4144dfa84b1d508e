pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Lists

/// Records in rows and columns:
///
///     RecordTable {
///         rows: bill.lines
///         TableColumn { key: "name"; title: qsTrId("name"); share: 2.5 }
///         FigureColumn { key: "quantity"; title: qsTrId("qty"); width: 96 }
///     }
///
/// The rows are a `RecordFilter`, any other model with roles, or a list of maps. A click or the space bar chooses one, a double click
/// or Enter opens it; a filter notes that itself. As the `table` of a kind it is one of the views of its pages, which give the rows.
FocusScope {
    id: root

    property var rows
    default property list<TableColumn> columns
    property int rowHeight: Theme.rowHeight
    property int minimumWidth: 0        ///< in less room it can be moved sideways
    property string nameKey: records ? "displayText" : "name" ///< what a screen reader calls a row
    signal chosen(row: int)
    signal opened(row: int)

    readonly property RecordFilter records: rows as RecordFilter
    readonly property ListView view: list
    readonly property int inset: 12
    property var _hidden: []            ///< keys of columns, where no list keeps them
    readonly property var hiddenColumns: records?.list?.hiddenColumns ?? _hidden
    readonly property var shownColumns: root.columnsWhere(column => column.shown && !root.hiddenColumns.includes(column.key))
    readonly property var choices: root.columnsWhere(column => column.shown && column.choice !== "")
    readonly property real sharedWidth: shownColumns.reduce((width, column) => width - column.width, sideways.contentWidth - 2 * inset)
    readonly property real shares: shownColumns.reduce((shares, column) => shares + (column.width > 0 ? 0 : column.share), 0)

    function columnsWhere(condition: var): var {
        const found = []
        for (let i = 0; i < root.columns.length; ++i) {
            if (condition(root.columns[i]))
                found.push(root.columns[i])
        }
        return found
    }
    function widthOf(column: TableColumn): real { return column.width > 0 ? column.width : Math.max(0, Math.floor(root.sharedWidth * column.share / root.shares)) }
    function setHidden(key: string, hidden: bool) {
        const keys = root.hiddenColumns.filter(other => other !== key)
        if (hidden)
            keys.push(key)
        if (root.records?.list)
            root.records.list.hiddenColumns = keys
        else
            root._hidden = keys
    }
    /// Lets the user say which columns to show.
    function chooseColumns() { (chooser.createObject(root) as DialogFrame).open() }

    Flickable {
        id: sideways

        readonly property real start: LayoutMirroring.enabled ? contentWidth - width : 0 ///< where reading begins

        anchors.fill: parent
        contentWidth: Math.max(width, root.minimumWidth)
        contentHeight: height
        interactive: contentWidth > width
        flickableDirection: Flickable.HorizontalFlick
        boundsBehavior: Flickable.StopAtBounds
        clip: interactive
        onStartChanged: contentX = start
        T.ScrollBar.horizontal: ScrollBar { id: bar }

        Row {
            id: head

            x: root.inset
            width: sideways.contentWidth - 2 * root.inset
            height: Theme.controlHeight

            Repeater {
                model: root.shownColumns
                delegate: Label {
                    required property TableColumn modelData

                    width: root.widthOf(modelData)
                    height: Theme.controlHeight
                    leftPadding: 8
                    rightPadding: 8
                    horizontalAlignment: modelData?.centred ? Text.AlignHCenter : Text.AlignLeft
                    text: modelData?.title ?? "" // the columns end before this does
                    wrapMode: Text.Wrap
                    maximumLineCount: 2
                    font.weight: Font.Bold
                    color: Theme.soft
                }
            }
        }
        Rectangle { id: headRule; anchors { top: head.bottom; left: parent.left; right: parent.right; leftMargin: 8; rightMargin: 8 } height: 2; color: Theme.ink }
        RowsView {
            id: list

            anchors { top: headRule.bottom; bottom: parent.bottom; bottomMargin: sideways.interactive ? bar.height : 0; left: parent.left; right: parent.right }
            rows: root.rows
            delegate: row
            Keys.forwardTo: [keys]
        }
    }
    ListKeys { id: keys; view: list; records: root.records }

    Component {
        id: row

        ViewRow {
            id: delegate

            required property int index
            required property var model
            readonly property var record: model.modelData ?? model // null when the row ends, and empty while it waits to be used again
            readonly property string warning: record?.warning ?? ""
            readonly property color ink: !enabled ? Theme.soft : selected ? Theme.primaryInk : warning !== "" ? Theme.warn : Theme.ink

            position: index
            selected: record?.selected === true
            width: list.width
            implicitHeight: root.rowHeight + 1
            font { family: Theme.fontFamily; pixelSize: Theme.controlSize; strikeout: !!record?.deletedAt }
            enabled: record?.choosable !== false
            Accessible.name: record?.[root?.nameKey] ?? ""
            Accessible.description: warning
            onClicked: root.chosen(index)
            onDoubleClicked: root.opened(index)

            background: RowFace {
                control: delegate
                selected: delegate.selected
                reachedByKeys: delegate.reachedByKeys
                inset: 8
            }
            contentItem: Item {
                Row {
                    x: root.inset
                    width: parent.width - 2 * root.inset
                    height: root.rowHeight

                    Repeater {
                        model: root.shownColumns
                        delegate: CellPlace {
                            required property TableColumn modelData

                            // The columns and the table may end before the rows.
                            width: root?.widthOf(modelData) ?? 0
                            height: root?.rowHeight ?? 0
                            cell: modelData?.cell ?? null
                            key: modelData?.key ?? ""
                            record: delegate.record
                            index: delegate.index
                            selected: delegate.selected
                            color: delegate.ink
                            font: delegate.font
                        }
                    }
                }
            }
        }
    }
    Component {
        id: chooser

        DialogFrame {
            id: dialog

            title: qsTrId("Show Columns")
            acceptText: qsTrId("Apply")
            width: Math.min(480, windowWidth - 32)
            onAccepted: dialog.close()
            onClosed: dialog.destroy()

            Repeater {
                model: root.choices
                delegate: CheckRow {
                    required property TableColumn modelData

                    width: (parent as SectionFlow)?.sectionWidth(false) ?? 0
                    text: modelData.choice
                    checked: !root.hiddenColumns.includes(modelData.key)
                    onToggled: root.setHidden(modelData.key, !checked)
                }
            }
        }
    }
}
