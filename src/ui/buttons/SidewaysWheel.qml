import QtQuick

/// Lets the mouse wheel move a strip that has nothing above or below. It stands in the strip.
WheelHandler {
    id: root

    required property Flickable view

    /// Towards the end of the reading, or back.
    function move(by: real) {
        const x = root.view.contentX + (root.view.LayoutMirroring.enabled ? -by : by)
        root.view.contentX = Math.max(root.view.originX, Math.min(root.view.originX + root.view.contentWidth - root.view.width, x))
    }

    enabled: view.contentWidth > view.width
    target: null
    onWheel: event => root.move(-event.angleDelta.y)
}
