import QtQuick
import QtQuick.Templates as T

/// The name of what lies under the pointer.
T.ToolTip {
    id: root

    x: parent ? (parent.width - implicitWidth) / 2 : 0
    y: parent ? parent.height + 4 : 0
    implicitWidth: contentItem.implicitWidth + leftPadding + rightPadding
    implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding
    padding: 8
    margins: 4
    delay: 600
    scale: Theme.appScale
    transformOrigin: T.Popup.TopLeft
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutsideParent | T.Popup.CloseOnReleaseOutsideParent

    background: Rectangle { color: Theme.ink; radius: Theme.controlRadius }
    contentItem: Label { text: root.text; font.pixelSize: Theme.hintSize; color: Theme.sheet }
}
