import QtQuick
import QtQuick.Controls.impl

/// A Phosphor icon by its name, tinted. `scripts/add-icons` fetches more.
Item {
    id: root

    property string name
    property string style: "regular"
    property int size: 20
    property alias color: image.color

    implicitWidth: size
    implicitHeight: size
    Accessible.ignored: true

    IconImage { // has a final `name` of its own, which looks into the system's icon themes
        id: image

        anchors.fill: parent
        sourceSize { width: root.size; height: root.size }
        color: Theme.ink
        source: root.name === "" || !root.visible ? "" : "image://asset/icons/" + root.style + "/" + root.name + ".svg"
    }
}
