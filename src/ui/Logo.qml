import QtQuick
import QtQuick.Controls.impl

/// Ours, in the colour of the theme. Set the height.
IconImage {
    source: "image://asset/vectors/talvoro-logo.svg"
    color: Theme.primary
    sourceSize.height: height
    fillMode: Image.PreserveAspectFit
    Accessible.role: Accessible.Graphic
    Accessible.name: "Talvoro"
}
