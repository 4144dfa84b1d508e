import QtQuick

/// Turns while something is under way.
Icon {
    id: root

    name: "circle-notch"

    RotationAnimator on rotation { from: 0; to: 360; duration: 900; loops: Animation.Infinite; running: root.visible }
}
