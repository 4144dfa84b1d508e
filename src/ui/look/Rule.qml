import QtQuick

/// The hairline between things. It takes whole pixels: at 150 % every other one would be twice as thick.
Rectangle {
    implicitHeight: Math.max(1, Math.floor(Theme.pixelScale)) / Theme.pixelScale
    implicitWidth: implicitHeight
    color: Theme.rule
}
