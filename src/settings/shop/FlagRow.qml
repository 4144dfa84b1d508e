import Talvoro.Ui

RecordRow {
    id: root

    lead: Flag { code: root.model.id ?? "" }
}
