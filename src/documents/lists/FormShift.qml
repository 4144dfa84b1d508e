import Talvoro.Session
import Talvoro.Ui

/// The shift in which documents were confirmed. Beside its record it fills `shiftEnd`, by which they are found.
FormPicker {
    id: root

    key: "shift"
    title: qsTrId("shift")
    list: Session.lists.shifts
    onValueChanged: root.editor?.set("shiftEnd", root.value?.endDate)
}
