import Talvoro.Ui

/// Leads from the summary of a shift to its reports. `ShiftsList::setReportsButton` says what it gets.
Button {
    property string shiftEnd
    property string userId

    icon.name: "chart-bar"
    text: qsTrId("View Reports")
    onClicked: Forms.show("Reports/ShiftReports", { shiftEnd: shiftEnd, userId: userId })
}
