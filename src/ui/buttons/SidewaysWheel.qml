import QtQuick

/// Lets the mouse wheel move a strip that has nothing above or below. It stands in the strip.
WheelHandler {
    id: root

    required property Flickable view

    enabled: view.contentWidth > view.width
    target: null
    onWheel: event => {
        const x = root.view.contentX + event.angleDelta.y * (root.view.LayoutMirroring.enabled ? 1 : -1)
        root.view.contentX = Math.max(root.view.originX, Math.min(root.view.originX + root.view.contentWidth - root.view.width, x))
    }
}
