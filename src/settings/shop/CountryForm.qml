import Talvoro.Session
import Talvoro.Ui

RecordForm {
    addTitle: qsTrId("add country")
    editTitle: qsTrId("edit country")
    preset: ({ flag: "LY" })

    FormText { key: "name"; title: qsTrId("name"); mandatory: true; translated: true }
    FormField {
        id: flag

        readonly property var known: Session.lists.flags.record(value ?? "")
        readonly property bool missing: isEmpty && (editor?.ready ?? false)

        key: "flag"
        title: qsTrId("country flag")
        onMissingChanged: if (flag.missing) flag.editor.set("flag", "LY")

        RecordPicker {
            list: Session.lists.flags
            clearable: false
            records: flag.isEmpty ? [] : [flag.known.id ? flag.known : { id: flag.value, name: flag.value }]
            lead: Flag { code: flag.value ?? "" }
            onPicked: records => flag.edit(records[0]?.id ?? null)
        }
    }
    FormText { key: "phoneCode"; title: qsTrId("phone code"); leftToRight: true }
    FormPicker { key: "language"; title: qsTrId("country language"); list: Session.lists.languages; mandatory: true }
}
