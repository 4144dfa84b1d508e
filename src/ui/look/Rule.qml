import QtQuick

/// The hairline between things.
Rectangle {
    implicitHeight: 1
    implicitWidth: 1
    color: Theme.rule
}
