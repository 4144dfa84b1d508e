pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Scales
import Talvoro.Ui

/// Finds a Bluetooth scale, and answers its `name`, `address` and `notifyUUID`.
DialogFrame {
    id: root

    /// The part of a long id in which those of usual devices differ.
    function shortId(id: string): string { return Translator.isolated(id.length < 9 ? id : "0x" + id.slice(4, 8).toUpperCase()) }

    component Hint: Label {
        anchors { left: parent?.left; right: parent?.right }
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        font.pixelSize: Theme.textSize
    }
    component Mark: Badge { radius: Theme.controlRadius }

    width: 2 * Math.round(Math.min(windowWidth - 32, 548) / 2)
    height: 2 * Math.round(Math.min(windowHeight - 32, 640) / 2)
    iconName: "bluetooth"
    title: finder.stage === ScaleFinder.Scanning ? qsTrId("Scanning...") : finder.stage === ScaleFinder.Selecting ? qsTrId("Select Data Channel") : qsTrId("Smart Discovery")
    acceptOffered: false
    buttons: Button { visible: finder.stage === ScaleFinder.Selecting; text: qsTrId("back"); implicitHeight: Theme.rowHeight; onClicked: finder.scan() }
    Component.onCompleted: finder.scan()

    ScaleFinder {
        id: finder

        onScanStarted: devices.clear()
        onDeviceFound: (address, name) => devices.append({ address, name })
        onFound: scale => root.answer(Object.assign(scale, { name: scale.name || qsTrId("Unknown Scale") }))
    }
    ListModel { id: devices }

    Section {
        wide: true
        visible: finder.stage === ScaleFinder.Scanning

        Column {
            width: parent.width

            Repeater {
                model: devices

                ListRow {
                    required property string address
                    required property string name

                    width: parent?.width ?? 0
                    icon.name: "bluetooth"
                    text: name
                    note: address
                    onClicked: finder.pick(address, name)
                }
            }
            Hint { visible: devices.count === 0; topPadding: 160; text: finder.hasBluetooth ? qsTrId("Searching for scales...") : qsTrId("No Bluetooth") }
        }
    }
    Section {
        wide: true
        visible: finder.stage === ScaleFinder.Connecting || finder.stage === ScaleFinder.Testing

        Column {
            width: parent.width
            topPadding: 140
            spacing: 16

            Spinner { anchors.horizontalCenter: parent.horizontalCenter; size: 32; color: Theme.primary }
            Hint { text: finder.progress }
            Hint { visible: finder.stage === ScaleFinder.Testing; text: qsTrId("Looking for 'WGT:' protocol..."); color: Theme.soft; font.pixelSize: Theme.hintSize }
        }
    }
    Section {
        wide: true
        visible: finder.stage === ScaleFinder.Selecting

        Column {
            width: parent.width

            Hint { visible: services.count === 0; topPadding: 160; text: qsTrId("No services found on this device.") }
            Repeater {
                id: services

                model: finder.services

                Column {
                    id: service

                    required property int index
                    required property var modelData
                    property bool open: index === 0

                    width: parent?.width ?? 0

                    ListRow {
                        width: parent.width
                        text: qsTrId("Service: ") + root.shortId(service.modelData.id)
                        note: service.modelData.id
                        tail: Icon { name: service.open ? "caret-up" : "caret-down" }
                        onClicked: service.open = !service.open
                    }
                    Repeater {
                        model: service.open ? service.modelData.channels : []

                        Rectangle {
                            id: channel

                            required property var modelData
                            readonly property bool sends: modelData.notifies || modelData.indicates

                            width: parent?.width ?? 0
                            height: row.implicitHeight
                            color: sends ? Qt.alpha(Theme.good, 0.12) : "transparent"

                            ListRow {
                                id: row

                                anchors.fill: parent
                                text: qsTrId("Char: ") + root.shortId(channel.modelData.id)
                                note: channel.modelData.id
                                tail: Row {
                                    spacing: 4

                                    Mark { visible: channel.modelData.notifies; text: "Notify"; color: "#1F5AA6" }
                                    Mark { visible: channel.modelData.indicates; text: "Indicate"; color: "#3F51B5" }
                                    Mark { visible: channel.modelData.canRead; text: "Read"; color: "#616161" }
                                    Mark { visible: channel.modelData.canWrite; text: "Write"; color: "#B0400F" }
                                    Icon { visible: channel.sends; name: "check-circle"; color: Theme.good }
                                }
                                onClicked: finder.choose(channel.modelData.id)
                            }
                        }
                    }
                }
            }
        }
    }
}
