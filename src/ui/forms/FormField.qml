import QtQuick
import Talvoro.Lists

/// A section of a form with the editor of one value of the record. It shows `value` and reports changes by `edit`:
///
///     FormField { id: order; key: "order"; title: qsTrId("order"); PartsOrder { order: order.value; onEdited: parts => order.edit(parts) } }
///
/// `FormText`, `FormTextArea`, `FormNumber`, `FormSwitch` and `FormPicker` have their editor already.
Section {
    id: root

    required property string key ///< of the value; "address.city" is the city in the address, "prices.0.value" that of the first price
    property bool mandatory: false
    /// What is wrong with the value, or nothing. The form can't be saved before it is put right.
    property string problem: mandatory && isEmpty ? qsTrId("field required") : ""

    readonly property RecordEditor editor: form?.editor ?? null
    readonly property string path: form?.pathOf(key) ?? key ///< of the value in the record
    readonly property RecordValue stored: RecordValue { editor: root.editor; path: root.path; problem: root.problem; onReplaced: root.touched = false }
    readonly property var value: stored.value
    readonly property bool isEmpty: value === undefined || value === null || (typeof value === "string" && value.trim() === "") || value.length === 0 || value.id === null
    property bool touched: false ///< what was never filled in is no error yet
    readonly property string error: touched ? problem : ""

    function edit(value: var) {
        root.editor.set(root.path, value)
        root.touched = true
    }
    function focusEditor() {
        const editor = root.nextItemInFocusChain()
        editor.forceActiveFocus(Qt.TabFocusReason)
        if (editor instanceof TextField)
            (editor as TextField).offerAnew() // it may have had the focus
    }

    starred: mandatory
}
