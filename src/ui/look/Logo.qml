import QtQuick

/// Ours, in the colour of the theme. Set the height.
Image {
    source: "image://asset/vectors/talvoro-logo.svg" + Theme.primary
    sourceSize.height: Math.round(height * Theme.pixelScale)
    width: height * implicitWidth / Math.max(1, implicitHeight)
    fillMode: Image.PreserveAspectFit
    Accessible.role: Accessible.Graphic
    Accessible.name: "Talvoro"
}
