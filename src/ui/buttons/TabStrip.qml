pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// A strip of `Tab`s of which some come and go, as `Repeater`s make them. The arrow keys walk and choose; the chosen one is in view.
/// The `lead` always is, however many there are. For those beyond the edges there are the wheel and two buttons.
///
///     TabStrip {
///         lead: Tab { text: "all"; checked: page.current < 0; onClicked: page.current = -1 }
///         Repeater { model: bills; delegate: Tab { … } }
///     }
FocusScope { // the checked tab has the focus of the strip, not that of the page
    id: root

    default property alias tabs: row.data
    property alias lead: lead.data
    readonly property bool tooLong: row.implicitWidth > width - lead.width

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
        root.reveal()
    }
    function reveal() {
        const tab = root.shownTabs().find(tab => tab.checked && tab.parent === row)
        if (!tab)
            return
        if (tab.x < area.contentX)
            area.contentX = tab.x
        else if (tab.x + tab.width > area.contentX + area.width)
            area.contentX = tab.x + tab.width - area.width
    }

    component Step: IconButton {
        property int way: 1 ///< -1: back

        visible: root.tooLong
        enabled: (way > 0) === mirrored ? !area.atXBeginning : !area.atXEnd
        width: visible ? 28 : 0
        anchors { top: parent.top; bottom: parent.bottom }
        focusPolicy: Qt.NoFocus // the arrow keys walk
        icon { name: (way > 0) === mirrored ? "caret-left" : "caret-right"; width: 16; color: Theme.soft }
        text: way > 0 ? qsTrId("next") : qsTrId("back")
        onClicked: wheel.move(way * area.width * 0.7)
    }

    implicitHeight: Theme.toolbarHeight
    Keys.onLeftPressed: root.walk(LayoutMirroring.enabled ? 1 : -1)
    Keys.onRightPressed: root.walk(LayoutMirroring.enabled ? -1 : 1)

    Row { id: lead; anchors.left: parent.left }
    Step { id: back; way: -1; anchors.left: lead.right }
    Step { id: next; anchors.right: parent.right }
    Flickable {
        id: area

        readonly property real start: root.LayoutMirroring.enabled ? contentWidth - width : 0 ///< where reading begins

        anchors { left: back.right; right: next.left; top: parent.top; bottom: parent.bottom }
        contentWidth: Math.max(width, row.implicitWidth)
        contentHeight: height
        flickableDirection: Flickable.HorizontalFlick
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        onStartChanged: {
            contentX = start
            root.reveal()
        }
        onWidthChanged: root.reveal()

        Row { id: row; width: area.contentWidth; onPositioningComplete: root.reveal() }
        SidewaysWheel { id: wheel; view: area }
    }
}
