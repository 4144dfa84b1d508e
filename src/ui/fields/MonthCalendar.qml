pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// A month to choose a day from. The arrow keys walk through the days, Page Up and Page Down through the months, with
/// Shift through the years; Enter chooses.
///
/// A day is a date at noon: where summer time begins at midnight, one day of the year has no midnight.
FocusScope {
    id: root

    property date selected
    property date firstDate
    property date lastDate
    signal picked(day: date)

    /// The day that the keyboard is on; its month is shown.
    property date current: noonOf(selected)
    readonly property int cell: 40
    readonly property date firstCell: {
        const first = new Date(current.getFullYear(), current.getMonth(), 1, 12)
        return dayAfter(first, -((first.getDay() - Qt.locale().firstDayOfWeek + 7) % 7))
    }

    function noonOf(time: date): date { return root.dayAfter(time, 0) }
    function dayAfter(day: date, days: int): date { return new Date(day.getFullYear(), day.getMonth(), day.getDate() + days, 12) }
    function nearestAllowed(day: date): date {
        const first = root.noonOf(root.firstDate), last = root.noonOf(root.lastDate)
        return day < first ? first : day > last ? last : day
    }
    function goTo(day: date) { root.current = root.nearestAllowed(day) }
    function goByMonths(months: int) {
        const last = new Date(root.current.getFullYear(), root.current.getMonth() + months + 1, 0).getDate()
        root.goTo(new Date(root.current.getFullYear(), root.current.getMonth() + months, Math.min(root.current.getDate(), last), 12))
    }

    implicitWidth: 7 * cell
    implicitHeight: column.implicitHeight

    Column {
        id: column

        width: parent.width
        spacing: 4

        Item {
            width: parent.width
            height: Theme.controlHeight

            component Step: IconButton {
                property int months

                icon.color: Theme.soft
                onClicked: root.goByMonths(months)
            }
            Row {
                anchors.left: parent.left

                Step { months: -12; icon.name: mirrored ? "caret-double-right" : "caret-double-left"; text: qsTrId("previous year") }
                Step { months: -1; icon.name: mirrored ? "caret-right" : "caret-left"; text: qsTrId("previous month") }
            }
            Label { anchors.centerIn: parent; text: Dates.formatDateTime(root.current, Translator.locale, "yMMMM"); font { pixelSize: Theme.textSize; weight: Font.Bold } }
            Row {
                anchors.right: parent.right

                Step { months: 1; icon.name: mirrored ? "caret-left" : "caret-right"; text: qsTrId("next month") }
                Step { months: 12; icon.name: mirrored ? "caret-double-left" : "caret-double-right"; text: qsTrId("next year") }
            }
        }
        Row {
            anchors.left: parent.left

            Repeater {
                model: 7

                Label {
                    required property int index

                    width: root.cell
                    height: 24
                    horizontalAlignment: Text.AlignHCenter
                    text: Dates.formatDateTime(root.dayAfter(root.firstCell, index), Translator.locale, "EEEEE")
                    font.pixelSize: Theme.hintSize
                    color: Theme.soft
                }
            }
        }
        Grid {
            id: days

            readonly property int forward: LayoutMirroring.enabled ? -1 : 1

            anchors.left: parent.left
            columns: 7
            focus: true
            activeFocusOnTab: true
            Accessible.role: Accessible.Table
            Accessible.name: Dates.formatDateTime(root.current, Translator.locale, "yMMMMd")
            Keys.onLeftPressed: root.goTo(root.dayAfter(root.current, -forward))
            Keys.onRightPressed: root.goTo(root.dayAfter(root.current, forward))
            Keys.onUpPressed: root.goTo(root.dayAfter(root.current, -7))
            Keys.onDownPressed: root.goTo(root.dayAfter(root.current, 7))
            Keys.onReturnPressed: root.picked(root.current)
            Keys.onEnterPressed: root.picked(root.current)
            Keys.onSpacePressed: root.picked(root.current)
            Keys.onPressed: event => {
                const months = event.modifiers & Qt.ShiftModifier ? 12 : 1
                event.accepted = event.key === Qt.Key_PageUp || event.key === Qt.Key_PageDown
                if (event.accepted)
                    root.goByMonths(event.key === Qt.Key_PageUp ? -months : months)
            }

            Repeater {
                model: 42

                ButtonBase {
                    id: dayButton

                    required property int index
                    readonly property date day: root.dayAfter(root.firstCell, index)
                    readonly property bool chosen: day.getTime() === root.noonOf(root.selected).getTime()
                    readonly property bool reached: days.activeFocus && day.getTime() === root.current.getTime()

                    implicitWidth: root.cell
                    implicitHeight: 36
                    enabled: root.nearestAllowed(day).getTime() === day.getTime()
                    focusPolicy: Qt.NoFocus
                    text: day.getDate()
                    Accessible.name: Dates.formatDateTime(day, Translator.locale, "yMMMMd")
                    onClicked: root.picked(day)

                    background: Rectangle {
                        radius: Theme.controlRadius
                        color: dayButton.chosen ? Theme.primary : "transparent"
                        border { width: dayButton.reached ? 2 : 0; color: dayButton.chosen ? Theme.ink : Theme.primary }

                        HoverFace { control: dayButton; anchors.fill: parent; radius: parent.radius }
                    }
                    contentItem: Label {
                        text: dayButton.text
                        horizontalAlignment: Text.AlignHCenter
                        font.weight: dayButton.chosen ? Font.Bold : Font.Normal
                        color: dayButton.chosen ? Theme.primaryInk : dayButton.enabled && dayButton.day.getMonth() === root.current.getMonth() ? Theme.ink : Theme.soft
                        opacity: dayButton.enabled ? 1 : 0.5
                        Accessible.ignored: true
                    }
                }
            }
        }
    }
}
