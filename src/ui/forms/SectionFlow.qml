import QtQuick
import Talvoro.Lists

/// The sections of a form: under each other, and from 900 wide in pairs, in reading order. A flow in another one continues it.
Flow {
    id: root

    readonly property SectionFlow outer: parent as SectionFlow
    property bool paired: outer?.paired ?? width >= 900
    property int columns: paired ? 2 : 1
    property RecordEditor editor: outer?.editor ?? null ///< has the values that the fields among the sections show
    property string path: outer?.path ?? ""             ///< of what their keys belong to, such as "prices.2"; else the record itself
    property bool titlesInside: false                   ///< fields carry their names themselves, as in rows

    function sectionWidth(wide: bool): real {
        const room = width - leftPadding - rightPadding
        return wide ? room : Math.floor(room / columns)
    }
    function pathOf(key: string): string { return path === "" ? key : path + "." + key }
    /// Its height at once, instead of with the next picture.
    function settledHeight(): real {
        for (const child of Array.from(root.children)) {
            (child as SectionFlow)?.settledHeight();
            (child as Section)?.settle()
        }
        root.forceLayout()
        return root.height
    }
}
