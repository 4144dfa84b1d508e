import QtQuick

/// Where a section's field stands. Fields look here for the title above them.
Item {
    property string title

    implicitHeight: childrenRect.height
}
