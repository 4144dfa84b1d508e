import QtQuick

/// A picture of the shop, by its path or web address, as small as it is shown. One that can't be read is a broken one. On a dark
/// sheet, where most would be the brightest thing, it is a little darker.
Image {
    id: root

    property string path

    source: path === "" ? "" : path.startsWith("http") ? path : "image://picture/" + encodeURIComponent(path) + Theme.bad
    sourceSize { width: 2 * root.width; height: 2 * root.height }
    fillMode: Image.PreserveAspectFit
    asynchronous: true
    opacity: Theme.dark ? 0.8 : 1
    Accessible.ignored: true
}
