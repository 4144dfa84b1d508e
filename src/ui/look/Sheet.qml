import QtQuick

/// The paper on which lists, cards and forms stand.
Rectangle {
    color: Theme.sheet
    radius: Theme.cardRadius
}
