import QtQuick
import QtQuick.Templates as T

/// A strip of `Tab`s of which some come and go, as `Repeater`s make them. The arrow keys walk and choose; the chosen one is in view,
/// with the edge of the next one, if there are more.
/// The `lead` always is, however many there are.
///
///     TabStrip {
///         lead: Tab { text: "all"; checked: page.current < 0; onClicked: page.current = -1 }
///         Repeater { model: bills; delegate: Tab { … } }
///     }
FocusScope { // the checked tab has the focus of the strip, not that of the page
    id: root

    default property alias tabs: row.data
    property alias lead: lead.data

    function shownTabs(): var { return Array.from(lead.children).concat(Array.from(row.children)).filter(child => child instanceof T.TabButton && child.visible) }
    function walk(steps: int) {
        const tabs = root.shownTabs()
        const next = tabs[tabs.findIndex(tab => tab.activeFocus) + steps] as T.TabButton
        if (!next)
            return
        next.forceActiveFocus(Qt.TabFocusReason)
        next.clicked()
    }
    /// Called by hand, because a tab has its place only some time after it was made.
    function showChecked() {
        row.forceLayout()
        const tab = root.shownTabs().find(tab => tab.checked && tab.parent === row)
        if (!tab)
            return
        if (tab.x - 32 < area.contentX)
            area.contentX = Math.max(0, tab.x - 32)
        else if (tab.x + tab.width + 32 > area.contentX + area.width)
            area.contentX = Math.min(area.contentWidth, tab.x + tab.width + 32) - area.width
    }

    implicitHeight: Theme.toolbarHeight
    Keys.onLeftPressed: root.walk(LayoutMirroring.enabled ? 1 : -1)
    Keys.onRightPressed: root.walk(LayoutMirroring.enabled ? -1 : 1)

    Row { id: lead; anchors.left: parent.left }
    Flickable {
        id: area

        readonly property real start: root.LayoutMirroring.enabled ? contentWidth - width : 0 ///< where reading begins

        anchors { left: lead.right; right: parent.right; top: parent.top; bottom: parent.bottom }
        contentWidth: Math.max(width, row.implicitWidth)
        contentHeight: height
        flickableDirection: Flickable.HorizontalFlick
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        onStartChanged: contentX = start

        Row { id: row; width: area.contentWidth; onPositioningComplete: root.showChecked() }
        SidewaysWheel { view: area }
    }
}
