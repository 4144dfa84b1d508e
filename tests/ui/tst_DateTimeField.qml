pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Testing
import Talvoro.Ui
import "../testing"

UiTestCase {
    id: root

    name: "DateTimeField"

    DateTimeField { id: field; label: "date"; firstDate: new Date(2025, 0, 10); lastDate: new Date(2025, 11, 20); onEdited: changed => value = changed }
    PeriodField { id: period; y: 100; onEdited: (start, end) => { from = start; to = end } }
    Component { id: picker; DateTimePicker { parent: field; firstDate: new Date(2025, 0, 10, 8, 0); lastDate: new Date(2025, 11, 20, 18, 0) } }

    Component { id: clock; ClockDial { hour: 17 } }
    Component { id: april; MonthCalendar { selected: new Date(2027, 3, 28, 9, 30); firstDate: new Date(1970, 0, 1); lastDate: new Date(2027, 3, 30, 9, 0) } }

    function init() {
        field.value = new Date(2025, 0, 31, 9, 30)
        field.forceActiveFocus(Qt.TabFocusReason)
    }

    function test_byKeyboard_data() {
        const down = Qt.Key_Down, enter = Qt.Key_Return
        return [
            { tag: "date and time", mode: DateTimeField.DateAndTime, keys: [enter, Qt.Key_Right, down, enter, Qt.Key_Up, Qt.Key_Tab, "4", "5", enter], value: new Date(2025, 1, 8, 10, 45) },
            { tag: "date", mode: DateTimeField.Date, keys: [enter, Qt.Key_Left, enter], value: new Date(2025, 0, 30) },
            { tag: "a month is shorter", mode: DateTimeField.Date, keys: [enter, Qt.Key_PageDown, enter], value: new Date(2025, 1, 28) },
            { tag: "not before the first", mode: DateTimeField.Date, keys: [enter, Qt.Key_PageUp, enter], value: new Date(2025, 0, 10) },
            { tag: "time", mode: DateTimeField.Time, keys: [down, "7", enter], value: new Date(2025, 0, 31, 7, 30) },
            { tag: "time cancelled", mode: DateTimeField.DateAndTime, keys: [enter, down, enter, Qt.Key_Escape], value: new Date(2025, 0, 31, 9, 30) },
            { tag: "cleared", mode: DateTimeField.Date, keys: [Qt.Key_Delete], value: null }
        ]
    }
    function test_byKeyboard(row) {
        field.mode = row.mode
        for (const key of row.keys) {
            typeof key === "string" ? Keyboard.type(key, 120) : keyClick(key)
            wait(0)
        }
        compare(field.value, row.value)
    }
    function test_isWholeWhereTheWindowIsLow_data() {
        return [
            { tag: "over its field", scale: 1.5, y: 200 },
            { tag: "above its field", scale: 1, y: window.height - 310 }
        ]
    }
    function test_isWholeWhereTheWindowIsLow(row) {
        field.mode = DateTimeField.DateAndTime
        Theme.appScale = row.scale
        field.y = row.y
        keyClick(Qt.Key_Return)
        for (const button of ["next month", "confirm"]) {
            let page = root.named(button)
            while (!(page instanceof MonthCalendar || page instanceof ClockDial))
                page = page.parent
            tryVerify(() => !root.isFading() && page.height >= page.implicitHeight, button)
            const top = page.mapToItem(null, 0, 0).y, bottom = page.mapToItem(null, 0, page.height).y
            verify(top >= 0 && bottom <= window.height, button)
            keyClick(Qt.Key_Return)
        }
        tryVerify(() => !root.isShown("confirm"))
        Theme.appScale = 1
        field.y = 0
    }
    function test_aPeriodHoldsWholeDaysAndMinutes() {
        const today = new Date()
        const choose = (bound, keys) => {
            tryVerify(() => !root.isFading())
            root.named(bound).forceActiveFocus(Qt.TabFocusReason)
            for (const key of [Qt.Key_Return, Qt.Key_Return, ...keys, Qt.Key_Return]) { // the day, then its time
                keyClick(key)
                wait(0)
            }
        }
        choose("from", [])
        choose("to", [])
        compare([period.from, period.to, period.error], [Dates.startOfDay(today), Dates.endOfDay(today), ""])
        choose("to", [Qt.Key_Down])
        compare(period.to, new Date(today.getFullYear(), today.getMonth(), today.getDate(), 22, 59, 59, 999))
    }
    function test_byMouse() {
        field.mode = DateTimeField.DateAndTime
        mouseClick(root.settled(field))
        root.press("next month")
        root.press(Dates.formatDateTime(new Date(2025, 1, 14), Translator.locale, "yMMMMd"))
        root.press("confirm")
        compare(field.value, new Date(2025, 1, 14, 9, 30))
    }
    function test_whoGoesOnElsewhereHasChosen_data() {
        const day = Dates.formatDateTime(new Date(2025, 0, 14), Translator.locale, "yMMMMd"), before = new Date(2025, 0, 31, 9, 30)
        return [
            { tag: "after a day", mode: DateTimeField.DateAndTime, press: [day], value: new Date(2025, 0, 14, 9, 30) },
            { tag: "after a month alone", mode: DateTimeField.DateAndTime, press: ["previous month"], value: before },
            { tag: "after a time", mode: DateTimeField.Time, key: Qt.Key_Up, value: new Date(2025, 0, 31, 10, 30) },
            { tag: "at once", mode: DateTimeField.Time, value: null, start: null },
            { tag: "after taking it back", mode: DateTimeField.DateAndTime, press: [day, "cancel"], value: before }
        ]
    }
    function test_whoGoesOnElsewhereHasChosen(row) {
        field.mode = row.mode
        if (row.start === null)
            field.value = null
        field.clicked()
        for (const name of row.press ?? [])
            root.press(name)
        tryVerify(() => !root.isFading())
        if (row.key)
            keyClick(row.key)
        mousePress(window.contentItem, 900, 600)
        compare(field.value, row.value) // before a button there is clicked
        mouseRelease(window.contentItem, 900, 600)
        tryVerify(() => !root.isShown("confirm") && !root.isShown("next month"))
    }
    /// In Cairo, where the tests believe to be, summer time begins at the midnight before April 30, 2027.
    function test_aDayWithoutMidnight() {
        const calendar = createTemporaryObject(april, field.parent)
        let picked = null
        calendar.picked.connect(day => picked = day)
        const days = []
        for (let day = calendar.firstCell; days.length < 42; day = calendar.dayAfter(day, 1))
            days.push(day.getDate())
        compare(days.indexOf(30, 20) - days.indexOf(1), 29)
        calendar.forceActiveFocus(Qt.TabFocusReason)
        for (const key of [Qt.Key_Right, Qt.Key_Right, Qt.Key_Right, Qt.Key_Return]) // the last day that is allowed
            keyClick(key)
        compare([picked.getMonth(), picked.getDate()], [3, 30])

        const dialog = createTemporaryObject(picker, root)
        dialog.picked.connect(time => picked = time)
        dialog.finish(picked, 0, 0)
        compare([picked.getDate(), picked.getHours()], [30, new Date(2027, 3, 30).getHours() === 0 ? 0 : 1])
    }
    function test_startingValues() {
        const dialog = createTemporaryObject(picker, root)
        const date = (value, now) => dialog.clampInitialDate(value, dialog.firstDate, dialog.lastDate, now)
        const time = (value, now) => Qt.formatTime(dialog.clampInitialTime(value, dialog.firstDate, dialog.lastDate, now), "hh:mm")
        const within = new Date(2025, 5, 1, 12, 0), early = new Date(2024, 5, 1, 7, 30), late = new Date(2026, 5, 1, 19, 0)
        compare([date(null, within), date(null, early), date(null, late), date(late, within)], [within, dialog.firstDate, dialog.lastDate, dialog.lastDate])
        compare([time(null, within), time(null, early), time(null, late), time(early, within)], ["12:00", "08:00", "18:00", "07:30"])
    }
    function test_typedHoursStayInTheirHalfOfTheDay() {
        for (const [uses24HourClock, digits, hour] of [[false, "3", 15], [false, "12", 12], [false, "9", 21], [true, "3", 3], [true, "23", 23]]) {
            const dial = createTemporaryObject(clock, field.parent, { uses24HourClock: uses24HourClock })
            dial.forceActiveFocus(Qt.TabFocusReason)
            Keyboard.type(digits, 120)
            tryCompare(dial, "hour", hour)
            dial.destroy()
        }
    }
}
