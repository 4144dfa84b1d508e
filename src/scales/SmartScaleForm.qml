import QtQuick
import Talvoro.Ui

RecordForm {
    id: root

    function save() {
        if (number.isEmpty)
            root.editor.set(number.key, -1)
        root.editor.save()
    }

    preset: ({ baudRate: 9600, scaleId: -1 })
    addTitle: qsTrId("add smartScale")
    editTitle: qsTrId("edit smartScale")

    FormChoice {
        id: type

        key: "type"
        wide: true
        options: [
            { text: qsTrId("Bluetooth"), value: "bluetooth", icon: "bluetooth" },
            { text: qsTrId("Serial"), value: "serial", icon: "plugs" },
            { text: qsTrId("Smart Scale Server"), value: "server", icon: "wifi-high" }
        ]
    }
    FormText { key: "name"; title: qsTrId("name"); mandatory: true; wide: true }

    FormText { visible: type.value === "serial"; key: "port"; title: qsTrId("Port Name") }
    FormNumber { visible: type.value === "serial"; key: "baudRate"; title: qsTrId("Baud Rate") }

    FormText { visible: type.value === "bluetooth"; key: "address"; title: qsTrId("Mac Address / Identifier") }
    FormText { visible: type.value === "bluetooth"; key: "notifyUUID"; title: qsTrId("Notify UUID (Service)") }

    FormText { visible: type.value === "server"; key: "url"; title: qsTrId("IP Address / URL") }
    FormNumber { id: number; visible: type.value === "server"; key: "scaleId"; title: qsTrId("Scale Number") }
}
