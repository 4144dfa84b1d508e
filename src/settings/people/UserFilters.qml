import Talvoro.Ui

FilterForm {
    FormChoice {
        key: "isActive"
        title: qsTrId("Show Active Users")
        options: [
            { text: qsTrId("active"), value: true },
            { text: qsTrId("both"), value: undefined },
            { text: qsTrId("inactive"), value: false }
        ]
    }
}
