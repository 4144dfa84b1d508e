import QtQuick
import Talvoro.Scales
import Talvoro.Ui

RecordForm {
    id: root

    readonly property bool isBluetooth: type.value === "bluetooth"
    readonly property bool isSerial: type.value === "serial"
    readonly property bool isServer: type.value === "server"

    function complete() {
        if (root.isServer && number.isEmpty)
            number.edit(-1)
    }
    function save() {
        root.complete()
        root.editor.save()
    }
    function test() {
        root.complete()
        Forms.show("Scales/ScaleTest", { tested: root.editor.values, kind: type.options.find(kind => kind.value === type.value).text })
    }
    function search() {
        Forms.show("Scales/ScaleDiscovery", {}, found => {
            address.edit(found.address)
            channel.edit(found.notifyUUID)
            if (name.isEmpty)
                name.edit(found.name)
        })
    }

    preset: ({ baudRate: 9600, scaleId: -1 })
    addTitle: qsTrId("add smartScale")
    editTitle: qsTrId("edit smartScale")
    buttons: Button { text: qsTrId("Test Connection"); icon.name: "plugs"; implicitHeight: Theme.rowHeight; onClicked: root.test() }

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
    FormText { id: name; key: "name"; title: qsTrId("name"); mandatory: true; wide: true }

    FormField {
        id: port

        visible: root.isSerial
        key: "port"
        title: qsTrId("Port Name")

        SuggestField {
            text: port.value ?? ""
            hint: qsTrId("Select or type port (e.g. COM1, /dev/ttyUSB0)")
            offered: root.isSerial ? SerialPorts.names() : []
            onTextEdited: port.edit(text)
        }
    }
    FormNumber { visible: root.isSerial; key: "baudRate"; title: qsTrId("Baud Rate") }

    FormText { id: address; visible: root.isBluetooth; key: "address"; title: qsTrId("Mac Address / Identifier") }
    FormText { id: channel; visible: root.isBluetooth; key: "notifyUUID"; title: qsTrId("Notify UUID (Service)") }
    Section {
        visible: root.isBluetooth
        wide: true

        Button { text: qsTrId("Scan for Bluetooth Scale"); icon.name: "magnifying-glass"; implicitHeight: Theme.rowHeight; onClicked: root.search() }
    }

    FormText { visible: root.isServer; key: "url"; title: qsTrId("IP Address / URL") }
    FormNumber { id: number; visible: root.isServer; key: "scaleId"; title: qsTrId("Scale Number") }
}
