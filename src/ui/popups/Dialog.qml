import QtQuick
import QtQuick.Templates as T

/// A popup in the middle of the window. Until it closes nothing behind it can be used.
Popup {
    parent: T.Overlay.overlay
    anchors.centerIn: parent
    modal: true
}
