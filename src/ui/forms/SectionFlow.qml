import QtQuick
import Talvoro.Lists

/// The sections of a form: under each other, and from 900 wide in pairs, in reading order.
Flow {
    id: root

    property bool paired: width >= 900
    property RecordEditor editor: null ///< has the values that the fields among the sections show

    function sectionWidth(wide: bool): real { return paired && !wide ? Math.floor(width / 2) : width }
}
