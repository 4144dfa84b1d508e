import QtQuick

/// Stands beside a choice that is not there yet.
Rectangle {
    implicitWidth: label.implicitWidth + 12
    implicitHeight: label.implicitHeight + 4
    radius: Theme.controlRadius
    color: Qt.alpha(Theme.soon, 51 / 255)

    Label {
        id: label

        anchors.centerIn: parent
        text: qsTrId("soon")
        font { pixelSize: 10; weight: Font.Bold }
        color: Theme.ink
    }
}
