import QtQuick

/// The shadow of a dialog or a message. Qt 6.4 has none without shaders, so it is one small picture, stretched.
BorderImage {
    anchors { fill: parent; margins: -40; topMargin: -32; bottomMargin: -48 }
    source: "image://asset/vectors/shadow.svg@" + Theme.screenScale
    smooth: false // only even stretches are stretched
    border { left: 63; right: 63; top: 63; bottom: 63 }
}
