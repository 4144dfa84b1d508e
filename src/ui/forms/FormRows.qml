import QtQuick
import Talvoro.Lists

/// The rows of a list that belongs to the form's record, such as an item's prices, with a button that adds one. Each row is a
/// `FormRow` with its fields, whose keys are those of the row:
///
///     FormRows {
///         key: "prices"
///         title: "sale prices"
///         addText: "add sale price"
///         delegate: FormRow { FormNumber { key: "value"; title: "price"; decimals: 3 } }
///     }
Section {
    id: root

    required property string key
    property string addText: qsTrId("add")
    property alias addEnabled: adding.enabled
    property var fresh: ({}) ///< what an added row starts with
    property alias delegate: rows.delegate
    readonly property alias count: rows.count
    readonly property string path: form?.pathOf(key) ?? key

    signal added(index: int) ///< by the button

    function add() {
        flow.editor.addRow(root.path, root.fresh)
        root.added(rows.count - 1)
        root.focusRow(rows.count - 1)
    }
    function focusRow(index: int) { (rows.itemAt(index) as FormRow)?.focusFirst() }

    wide: true

    SectionFlow {
        id: flow

        width: (parent as SectionSlot).width
        editor: root.form?.editor ?? null
        path: root.path
        columns: 1

        Repeater {
            id: rows

            model: EditorRows { editor: flow.editor; path: root.path; onRowsRemoved: adding.forceActiveFocus() }
        }
    }
    footer: Button {
        id: adding

        visible: root.addText !== ""
        y: 8
        anchors.left: parent.left
        icon.name: "plus"
        text: root.addText
        onClicked: root.add()
    }
}
