import QtQuick

/// A country's flag by the country's code. It takes no room where there is none.
Image {
    property string code ///< "LY"

    visible: status === Image.Ready
    source: code === "" ? "" : "image://asset/flags/" + code.toLowerCase() + ".png"
    sourceSize { width: 32; height: 24 }
    asynchronous: true
}
