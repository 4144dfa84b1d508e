import QtQuick
import QtQuick.Templates as T

/// Shows where the keyboard is: a ring outside the control, with a gap, so that it shows on every fill.
Rectangle {
    required property T.Control control
    property int gap: 2

    anchors.fill: parent
    anchors.margins: -gap - 2
    radius: Theme.controlRadius + gap + 2
    color: "transparent"
    border { width: 2; color: Theme.primary }
    visible: control.visualFocus
}
