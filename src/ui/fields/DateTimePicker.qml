pragma ComponentBehavior: Bound

import QtQuick

/// Asks for a day, then for a time of that day, or for one of them. `picked` comes only when all was chosen.
FieldPopup {
    id: root

    property int mode: DateTimeField.DateAndTime
    required property date firstDate
    required property date lastDate
    property var start: null ///< a date, or null for now
    signal picked(value: date)

    property date _day: clampInitialDate(start, firstDate, lastDate, new Date())

    function clampInitialDate(value: var, first: date, last: date, now: date): date {
        const wanted = value ?? now
        return wanted < first ? first : wanted > last ? last : wanted
    }
    /// Without a value only the hour and the minute of the limits count.
    function clampInitialTime(value: var, first: date, last: date, now: date): date {
        const minutes = time => time.getHours() * 60 + time.getMinutes()
        return value ?? (minutes(now) < minutes(first) ? first : minutes(now) > minutes(last) ? last : now)
    }
    /// A moment of the chosen day. One that summer time leaves out is an hour later.
    function finish(day: date, hour: int, minute: int) {
        const time = new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour, minute)
        root.picked(time.getHours() === hour ? time : new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour + 1, minute))
        root.close()
    }

    whole: true
    padding: 12

    contentItem: ComponentLoader {
        id: page

        focus: true
        component: root.mode === DateTimeField.Time ? clock : calendar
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
            readonly property date startTime: root.clampInitialTime(root.start, root.firstDate, root.lastDate, new Date())

            focus: true
            hour: startTime.getHours()
            minute: startTime.getMinutes()
            onAccepted: root.finish(root._day, hour, minute)
            onCancelled: root.close()
        }
    }
}
