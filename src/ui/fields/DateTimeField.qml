pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// A date, a time or both, chosen from a calendar and a clock. Bind `value` and follow `edited`.
PickerField {
    id: root

    enum Mode { Time, Date, DateAndTime }
    property int mode: DateTimeField.DateAndTime
    property var value: null          ///< a date, or null
    required property date firstDate  ///< what the calendar allows
    property var lastDate: null       ///< without one, up to the moment in which it opens
    property var initialDate: null    ///< where the calendar starts without a value; else now
    property string displayFormat: mode === DateTimeField.Time ? "jm" : mode === DateTimeField.Date ? "yMMMMd" : "yMd jm"
    signal edited(value: var)

    text: value ? Dates.formatDateTime(value, Translator.locale, displayFormat) : ""
    openerIcon: mode === DateTimeField.Time ? "clock" : "calendar"
    clearable: true
    onCleared: root.edited(null)
    onClicked: picker.createObject(root)

    Component {
        id: picker

        DateTimePicker {
            mode: root.mode
            firstDate: root.firstDate
            lastDate: root.lastDate ?? new Date()
            start: root.value ?? root.initialDate
            onPicked: value => root.edited(value)
            onLeft: value => root.edited(value)
            onClosed: destroy()
            Component.onCompleted: open()
        }
    }
}
