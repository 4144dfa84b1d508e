import QtQuick

/// A word on a colour of its own, or how many there are of something that waits.
Rectangle {
    id: root

    property alias text: label.text

    implicitWidth: Math.max(height, label.implicitWidth + 10)
    implicitHeight: 18
    radius: height / 2
    color: Theme.bad

    Label {
        id: label

        anchors.centerIn: parent
        font { pixelSize: Theme.hintSize; weight: Font.Bold }
        color: root.color.hslLightness > 0.6 ? "#121212" : "white"
    }
}
