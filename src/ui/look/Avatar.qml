import QtQuick

/// A person's picture in a circle, or the first letter of the name.
Rectangle {
    id: root

    property string name
    property url picture
    property bool selected: false ///< stands on a selected row
    property color ground: selected ? Theme.primary : Theme.sheet ///< what the circle stands on

    implicitWidth: 60
    implicitHeight: 60
    radius: width / 2
    color: selected ? Theme.primaryInk : Theme.primary
    Accessible.ignored: true

    Label {
        anchors.centerIn: parent
        text: root.name === "" ? "--" : root.name.charAt(0).toUpperCase()
        font { pixelSize: root.width * 0.4; weight: Font.Bold }
        color: root.selected ? Theme.primary : Theme.primaryInk
        Accessible.ignored: true
    }
    Image {
        id: image

        anchors.fill: parent
        source: root.picture
        sourceSize { width: 2 * root.width; height: 2 * root.height }
        fillMode: Image.PreserveAspectCrop
        asynchronous: true
    }
    Rectangle { // hides the picture's corners: without shaders Qt 6.4 cuts no circle
        visible: image.status === Image.Ready
        anchors { fill: parent; margins: -border.width }
        radius: width / 2
        color: "transparent"
        border { width: Math.ceil(root.width * 0.22); color: root.ground }
    }
}
