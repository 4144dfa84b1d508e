pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A time chosen from a dial: first the hour, then the minute. Above it the same time in figures, which the arrow keys
/// change and digits set.
FocusScope {
    id: root

    property int hour
    property int minute
    property bool uses24HourClock: Dates.uses24HourClock(Translator.locale)
    signal accepted()
    signal cancelled()

    property bool _onMinutes: false

    function twoDigits(number: int): string { return String(number).padStart(2, "0") }
    function hourText(hour: int): string { return root.uses24HourClock ? root.twoDigits(hour) : String(hour % 12 || 12) }
    function turn(steps: int) {
        if (root._onMinutes)
            root.minute = (root.minute + steps + 60) % 60
        else
            root.hour = (root.hour + steps + 24) % 24
    }
    /// Takes the value below a point of the dial.
    function take(x: real, y: real) {
        const right = x - dial.width / 2
        const down = y - dial.height / 2
        const turned = (Math.atan2(right, -down) / (2 * Math.PI) + 1) % 1
        if (root._onMinutes) {
            root.minute = Math.round(turned * 60) % 60
            return
        }
        const onClock = Math.round(turned * 12) % 12 // 0 is at the top
        const inner = Math.hypot(right, down) < dial.width / 2 - 46
        if (root.uses24HourClock)
            root.hour = inner ? (onClock === 0 ? 0 : onClock + 12) : onClock || 12
        else
            root.hour = onClock + (root.hour >= 12 ? 12 : 0)
    }

    component TimePart: T.AbstractButton {
        id: part

        property bool minutes
        property string typed
        readonly property bool chosen: root._onMinutes === minutes

        implicitWidth: 64
        implicitHeight: Theme.rowHeight
        onClicked: root._onMinutes = minutes
        onActiveFocusChanged: {
            typed = ""
            if (activeFocus)
                root._onMinutes = minutes
        }
        Keys.onUpPressed: root.turn(1)
        Keys.onDownPressed: root.turn(-1)
        Keys.onReturnPressed: root.accepted()
        Keys.onEnterPressed: root.accepted()
        Keys.onPressed: event => {
            const digit = event.text.replace(/[٠-٩]/, d => d.charCodeAt(0) - 0x660)
            event.accepted = /^[0-9]$/.test(digit)
            if (!event.accepted)
                return
            const most = minutes ? 59 : 23
            typed = Number(typed + digit) > most ? digit : typed + digit
            if (minutes)
                root.minute = Number(typed)
            else if (root.uses24HourClock || Number(typed) > 12)
                root.hour = Number(typed)
            else // the half of the day stays
                root.hour = Number(typed) % 12 + (root.hour >= 12 ? 12 : 0)
        }

        background: Rectangle {
            radius: Theme.controlRadius
            color: part.chosen ? Theme.tint : Theme.sunk
            FocusRing { control: part; visible: part.activeFocus; gap: -2 }
        }
        contentItem: Label { text: part.text; horizontalAlignment: Text.AlignHCenter; font { pixelSize: Theme.figureSize; weight: Font.Bold } color: part.chosen ? Theme.primary : Theme.ink; Accessible.ignored: true }
    }

    implicitWidth: 280
    implicitHeight: figures.height + 12 + 240 + 12 + foot.height

    Row { // a time runs from the left in every language
        id: figures

        LayoutMirroring.enabled: false
        anchors { horizontalCenter: parent.horizontalCenter; top: parent.top }
        spacing: 8

        TimePart { focus: true; text: root.hourText(root.hour); Accessible.name: qsTrId("hour") }
        Label { text: ":"; font { pixelSize: Theme.figureSize; weight: Font.Bold } height: Theme.rowHeight }
        TimePart { minutes: true; text: root.twoDigits(root.minute); Accessible.name: qsTrId("minute") }
        Button {
            visible: !root.uses24HourClock
            implicitHeight: Theme.rowHeight
            width: 64
            text: root.hour < 12 ? Qt.locale().amText : Qt.locale().pmText
            onClicked: root.hour = (root.hour + 12) % 24
        }
    }
    Rectangle {
        id: dial

        readonly property real angle: 2 * Math.PI * (root._onMinutes ? root.minute / 60 : root.hour / 12)
        readonly property bool onInnerRing: !root._onMinutes && root.uses24HourClock && (root.hour === 0 || root.hour > 12)

        function ring(inner: bool): real { return width / 2 - (inner ? 60 : 24) }

        anchors { horizontalCenter: parent.horizontalCenter; top: figures.bottom; topMargin: 12 }
        width: Math.min(240, foot.y - y - 12) // large letters in a low window leave less
        height: width
        radius: width / 2
        color: Theme.sunk

        Rectangle { // the hand
            x: parent.width / 2 - 1
            y: parent.height / 2 - height
            width: 2
            height: dial.ring(dial.onInnerRing)
            color: Theme.primary
            transformOrigin: Item.Bottom
            rotation: dial.angle * 180 / Math.PI
        }
        Rectangle {
            x: parent.width / 2 + Math.sin(dial.angle) * dial.ring(dial.onInnerRing) - 18
            y: parent.height / 2 - Math.cos(dial.angle) * dial.ring(dial.onInnerRing) - 18
            width: 36
            height: 36
            radius: 18
            color: Theme.primary
        }
        Repeater {
            model: root._onMinutes || !root.uses24HourClock ? 12 : 24

            Label {
                required property int index
                readonly property bool inner: index >= 12
                readonly property int number: root._onMinutes ? index * 5 : inner ? (index === 12 ? 0 : index) : index || 12
                readonly property bool chosen: root._onMinutes ? root.minute === number : root.uses24HourClock ? root.hour === number : root.hour % 12 === number % 12
                readonly property real angle: 2 * Math.PI * index / 12

                x: dial.width / 2 + Math.sin(angle) * dial.ring(inner) - width / 2
                y: dial.height / 2 - Math.cos(angle) * dial.ring(inner) - height / 2
                text: root._onMinutes || inner ? root.twoDigits(number) : number
                font.pixelSize: inner ? Theme.hintSize : Theme.controlSize
                color: chosen ? Theme.primaryInk : inner ? Theme.soft : Theme.ink
                Accessible.ignored: true
            }
        }
        MouseArea {
            anchors.fill: parent
            onPressed: mouse => root.take(mouse.x, mouse.y)
            onPositionChanged: mouse => root.take(mouse.x, mouse.y)
            onReleased: root._onMinutes = true
        }
    }
    Row {
        id: foot

        anchors { right: parent.right; bottom: parent.bottom }
        spacing: 8

        Button { kind: Button.Quiet; text: qsTrId("cancel"); onClicked: root.cancelled() }
        Button { kind: Button.Main; text: qsTrId("confirm"); onClicked: root.accepted() }
    }
}
