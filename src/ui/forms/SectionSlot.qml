import QtQuick

/// Where a section's field stands. Fields look here for the title above them.
Item {
    property string title
    property bool titleShown: title !== "" ///< above; else the field says it

    implicitHeight: childrenRect.height
}
