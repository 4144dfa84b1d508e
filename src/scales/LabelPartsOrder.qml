pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// The order in which the parts of a label's code stand. A part is dragged to its place, or goes there by Ctrl with the arrow keys.
T.Control {
    id: root

    property var order: [] ///< their names
    signal edited(order: var)

    readonly property var names: ({ prefix: qsTrId("prefix"), code: qsTrId("item code"), quantity: qsTrId("quantity"), price: qsTrId("price") })
    readonly property int step: Theme.rowHeight + 4
    property string current: "prefix" ///< which the keys move

    function move(part: string, place: int) {
        if (place === root.order.indexOf(part) || place < 0 || place >= root.order.length)
            return
        const order = Array.from(root.order).filter(other => other !== part)
        order.splice(place, 0, part)
        root.edited(order)
    }
    function walk(event: var, steps: int) {
        const place = root.order.indexOf(root.current) + steps
        if (event.modifiers & Qt.ControlModifier)
            root.move(root.current, place)
        else
            root.current = root.order[place] ?? root.current
    }

    width: parent?.width ?? 0
    implicitHeight: order.length * step - 4
    focusPolicy: Qt.StrongFocus
    Accessible.role: Accessible.List
    Accessible.name: qsTrId("order")
    Accessible.description: names[current]
    Keys.onUpPressed: event => root.walk(event, -1)
    Keys.onDownPressed: event => root.walk(event, 1)

    Repeater {
        model: Object.keys(root.names) // always the same: a part that is dragged must not be made anew
        delegate: Rectangle {
            id: part

            required property string modelData
            readonly property int place: root.order.indexOf(modelData)
            readonly property bool marked: root.activeFocus && root.current === modelData

            width: root.width
            height: Theme.rowHeight
            y: grip.pressed ? grip.reached : place * root.step
            z: grip.pressed ? 1 : 0
            radius: Theme.controlRadius
            color: grip.pressed || grip.containsMouse ? Theme.tint : Theme.sheet
            border { width: marked ? 2 : 1; color: marked ? Theme.primary : Theme.rule }
            Accessible.role: Accessible.ListItem
            Accessible.name: root.names[modelData]

            Behavior on y { enabled: !grip.pressed; NumberAnimation { duration: Theme.quick } }

            Icon { id: handle; anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter } name: "dots-six-vertical"; color: Theme.soft }
            Label { anchors { left: handle.right; leftMargin: 12; right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter } text: root.names[part.modelData]; font.pixelSize: Theme.textSize; Accessible.ignored: true }
            MouseArea {
                id: grip

                property real held: 0 ///< from the top of the part to the pointer
                property real reached: 0

                anchors.fill: parent
                hoverEnabled: true
                preventStealing: true // the form would scroll
                cursorShape: pressed ? Qt.ClosedHandCursor : Qt.OpenHandCursor
                onPressed: event => {
                    root.current = part.modelData
                    root.forceActiveFocus(Qt.MouseFocusReason)
                    grip.held = event.y
                    grip.reached = part.y
                }
                onPositionChanged: event => {
                    if (!grip.pressed)
                        return
                    grip.reached = Math.max(0, Math.min(root.height - part.height, grip.mapToItem(root, event.x, event.y).y - grip.held))
                    root.move(part.modelData, Math.round(grip.reached / root.step))
                }
            }
        }
    }
}
