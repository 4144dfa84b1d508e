import QtQuick
import Talvoro.Scales
import Talvoro.Ui

/// What a smart scale says now, and whether it is connected. With an `action` a click anywhere on it does that.
Rectangle {
    id: root

    required property var scale ///< a record of smart scales
    property string action
    /// The till's own link where that has the same scale: a port opens only once.
    readonly property ScaleLink link: _isTills ? TillScale : ownLink
    readonly property bool _isTills: TillScale.isSameScale(TillScale.scale, scale)
    readonly property color _weightColor: link.stable ? _statusColor : Theme.soft
    readonly property color _statusColor: link.status === ScaleLink.Connected ? Theme.good : link.status === ScaleLink.Connecting ? Theme.warn : Theme.soft
    signal clicked()

    component Fact: Row {
        id: fact

        property string icon
        property string text
        property color ink

        spacing: 8

        Icon { name: fact.icon; color: fact.ink; anchors.verticalCenter: parent.verticalCenter }
        Label { text: fact.text; color: fact.ink; font { capitalization: Font.AllUppercase; weight: Font.Bold } anchors.verticalCenter: parent.verticalCenter }
    }

    implicitWidth: 512
    implicitHeight: column.y + column.implicitHeight + 8
    radius: Theme.controlRadius
    color: Theme.sunk

    ScaleLink { id: ownLink; scale: root._isTills ? {} : root.scale }
    ButtonBase {
        id: surface

        visible: root.action !== ""
        anchors.fill: parent
        text: root.action
        focusPolicy: Qt.TabFocus // Enter still belongs to the field that gets the weight
        background: HoverFace { control: surface; radius: root.radius }
        onClicked: root.clicked()

        FocusRing { control: surface }
    }
    Fact {
        anchors { left: parent.left; leftMargin: 16; verticalCenter: refresh.verticalCenter }
        icon: root.link.status === ScaleLink.Connected ? "link" : root.link.status === ScaleLink.Connecting ? "network" : "link-break"
        text: root.link.status === ScaleLink.Connected ? qsTrId("connected") : root.link.status === ScaleLink.Connecting ? qsTrId("connecting") : qsTrId("disconnected")
        ink: root._statusColor
    }
    IconButton {
        id: refresh

        anchors { right: parent.right; top: parent.top; margins: 4 }
        icon.name: "arrows-clockwise"
        text: qsTrId("refresh")
        enabled: root.link.status !== ScaleLink.Connecting
        onClicked: root.link.reconnect()
    }
    Column {
        id: column

        anchors { left: parent.left; right: parent.right; top: parent.top; topMargin: 28 }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 12

            Label { id: weight; text: root.link.weight.toFixed(3); color: root._weightColor; font { pixelSize: 45; weight: Font.Bold } }
            Label { text: qsTrId("kg"); color: root._weightColor; font { pixelSize: Theme.titleSize; weight: Font.Bold } anchors.baseline: weight.baseline }
        }
        Fact {
            anchors.horizontalCenter: parent.horizontalCenter
            icon: root.link.stable ? "check-circle" : "hourglass-medium"
            text: root.link.stable ? qsTrId("stable") : qsTrId("unstable")
            ink: root._weightColor
        }
        Row {
            visible: root.action !== ""
            topPadding: 4
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 8

            Label { text: root.action; color: Theme.good; Accessible.ignored: true; anchors.verticalCenter: parent.verticalCenter }
            Icon { name: "download-simple"; color: Theme.good; anchors.verticalCenter: parent.verticalCenter }
        }
    }
}
