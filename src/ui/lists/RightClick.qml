import QtQuick

/// Hears the right button of a mouse, and no finger: that has no buttons, so each tap would do the same. It belongs into a control's
/// `contentItem`; on the control itself it would be a click, too.
TapHandler { acceptedButtons: Qt.RightButton; acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad }
