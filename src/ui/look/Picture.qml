import QtQuick

/// A picture of the shop, by its path or web address, as small as it is shown. One that can't be read is a broken one.
Image {
    id: root

    property string path

    source: path === "" ? "" : path.startsWith("http") ? path : "image://picture/" + encodeURIComponent(path) + Theme.bad
    sourceSize { width: 2 * root.width; height: 2 * root.height }
    fillMode: Image.PreserveAspectFit
    asynchronous: true
    Accessible.ignored: true
}
