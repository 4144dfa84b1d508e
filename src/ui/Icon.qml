import QtQuick
import QtQuick.Controls.impl

/// A Phosphor icon by its name, tinted. `scripts/add-icons` fetches more.
IconImage {
    property string name
    property string style: "regular"
    property int size: 20

    width: size
    height: size
    sourceSize: Qt.size(size, size)
    color: Theme.ink
    source: name === "" ? "" : "image://asset/icons/" + style + "/" + name + ".svg"
}
