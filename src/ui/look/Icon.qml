import QtQuick

/// A Phosphor icon by its name, tinted. `scripts/add-icons` fetches more.
Image {
    property string name
    property string style: "regular"
    property int size: 20
    property color color: Theme.ink

    width: size
    height: size
    sourceSize { width: Math.round(size * Theme.pixelScale); height: Math.round(size * Theme.pixelScale) }
    source: name === "" || !visible ? "" : "image://asset/icons/" + style + "/" + name + ".svg" + color
    Accessible.ignored: true
}
