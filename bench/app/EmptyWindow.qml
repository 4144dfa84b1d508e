import QtQuick
import QtQuick.Controls

ApplicationWindow {
    width: 1200
    height: 800
    visible: true

    Column {
        anchors.centerIn: parent
        spacing: 16

        TextField { focus: true }
        Button { text: "OK" }
    }
}
