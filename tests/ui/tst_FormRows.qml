import QtQuick
import Talvoro.Lists
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "FormRows"

    DialogFrame {
        id: form

        title: "item"
        acceptEnabled: editor.valid
        editor: RecordEditor { preset: ({ name: "tea", prices: [{ value: 1 }, { value: 2 }, { value: 3 }] }) }

        FormTab {
            title: "general"

            FormText { key: "name"; title: "name"; mandatory: true }
        }
        FormTab {
            title: "prices"

            FormRows {
                id: rows

                key: "prices"
                title: "prices"
                addText: "add price"
                fresh: ({ value: 9 })
                delegate: FormRow {
                    id: row

                    FormNumber { key: "value"; title: "value " + row.index; decimals: 2; mandatory: true }
                    FormText { key: "unit.name"; title: "unit" }
                }
            }
        }
    }

    function values(): var { return form.editor.value("prices").map(price => price.value) }

    function test_rowsKeepTheirFieldsWhileTheyAreEdited() {
        form.open()
        tryVerify(() => form.opened)
        verify(root.isShown("name") && !root.isShown("value 1"))
        root.press("prices")
        const field = root.named("value 1")
        root.press("value 1")
        Keyboard.type("78", 120)
        compare(root.values(), [1, 78, 3])
        verify(field.activeFocus)
        keyClick(Qt.Key_Tab)
        root.write("box")
        compare(form.editor.value("prices.1.unit.name"), "box")

        root.press("add price")
        tryVerify(() => root.named("value 3").activeFocus)
        root.write("")
        verify(!form.acceptEnabled, "a row's problem is the form's")
        form.editor.removeRow("prices", 0)
        compare(root.values(), [78, 3, null])
        compare(field.Accessible.name, "value 0")
        compare(field.text, "78")
        form.editor.removeRow("prices", 2)
        tryVerify(() => form.acceptEnabled)
        form.editor.set("name", "  ")
        verify(!form.acceptEnabled, "a name of blanks is none")
        form.close()
    }
}
