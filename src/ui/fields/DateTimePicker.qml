pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// Asks for a day, then for a time of that day, or for one of them. `picked` comes when all was chosen. Who goes on elsewhere after
/// choosing a part of it has chosen that (`left`); Escape and "cancel" take it back.
FieldPopup {
    id: root

    property int mode: DateTimeField.DateAndTime
    required property date firstDate
    required property date lastDate
    property var start: null ///< a date, or null for now
    signal picked(value: date)
    signal left(value: date)

    property date _day: clampInitialDate(start, firstDate, lastDate, new Date())
    property bool _ended: false ///< all was chosen, or nothing
    readonly property date _startTime: clampInitialTime(start, firstDate, lastDate, new Date())

    function clampInitialDate(value: var, first: date, last: date, now: date): date {
        const wanted = value ?? now
        return wanted < first ? first : wanted > last ? last : wanted
    }
    /// Without a value only the hour and the minute of the limits count.
    function clampInitialTime(value: var, first: date, last: date, now: date): date {
        const minutes = time => time.getHours() * 60 + time.getMinutes()
        return value ?? (minutes(now) < minutes(first) ? first : minutes(now) > minutes(last) ? last : now)
    }
    /// A moment of a day. One that summer time leaves out is an hour later.
    function momentOf(day: date, hour: int, minute: int): date {
        const time = new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour, minute)
        return time.getHours() === hour ? time : new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour + 1, minute)
    }
    function finish(day: date, hour: int, minute: int) {
        root._ended = true
        root.picked(root.momentOf(day, hour, minute))
        root.close()
    }
    function cancel() {
        root._ended = true
        root.close()
    }

    whole: true
    padding: 12
    closePolicy: T.Popup.CloseOnPressOutside
    onAboutToHide: { // before the button that was pressed outside does its work
        const dial = page.item as ClockDial
        const isTurned = dial && (dial.hour !== root._startTime.getHours() || dial.minute !== root._startTime.getMinutes())
        if (!root._ended && dial && (isTurned || root.mode !== DateTimeField.Time))
            root.left(root.momentOf(root._day, dial.hour, dial.minute))
    }

    contentItem: ComponentLoader {
        id: page

        focus: true
        component: root.mode === DateTimeField.Time ? clock : calendar
        Keys.onEscapePressed: root.cancel()
    }
    Component {
        id: calendar

        MonthCalendar {
            focus: true
            selected: root._day
            firstDate: root.firstDate
            lastDate: root.lastDate
            onPicked: day => {
                if (root.mode === DateTimeField.Date) {
                    root.finish(day, 0, 0)
                } else {
                    root._day = day
                    page.component = clock
                }
            }
        }
    }
    Component {
        id: clock

        ClockDial {
            focus: true
            hour: root._startTime.getHours()
            minute: root._startTime.getMinutes()
            onAccepted: root.finish(root._day, hour, minute)
            onCancelled: root.cancel()
        }
    }
}
