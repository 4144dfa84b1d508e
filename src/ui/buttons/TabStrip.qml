import QtQuick

/// A strip of `Tab`s of which some come and go, as `Repeater`s make them. The arrow keys walk and choose; the chosen one is in view.
///
///     TabStrip {
///         Tab { text: "all"; checked: page.current < 0; onClicked: page.current = -1 }
///         Repeater { model: bills; delegate: Tab { … } }
///     }
Flickable {
    id: root

    default property alias tabs: row.data
    readonly property real start: LayoutMirroring.enabled ? contentWidth - width : 0 ///< where reading begins

    function shownTabs(): var { return Array.from(row.children).filter(child => child instanceof Tab && child.visible) }
    function walk(steps: int) {
        const tabs = root.shownTabs()
        const next = tabs[tabs.findIndex(tab => tab.activeFocus) + steps] as Tab
        if (!next)
            return
        next.forceActiveFocus(Qt.TabFocusReason)
        next.clicked()
    }
    /// Called by hand, because a tab has its place only some time after it was made.
    function showChecked() {
        row.forceLayout()
        const tab = root.shownTabs().find(tab => tab.checked)
        if (!tab)
            return
        if (tab.x < root.contentX)
            root.contentX = tab.x
        else if (tab.x + tab.width > root.contentX + root.width)
            root.contentX = tab.x + tab.width - root.width
    }

    implicitHeight: Theme.toolbarHeight
    contentWidth: Math.max(width, row.implicitWidth)
    contentHeight: height
    flickableDirection: Flickable.HorizontalFlick
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    onStartChanged: contentX = start
    Keys.onLeftPressed: root.walk(LayoutMirroring.enabled ? 1 : -1)
    Keys.onRightPressed: root.walk(LayoutMirroring.enabled ? -1 : 1)

    FocusScope { // the checked tab has the focus of the strip, not that of the page
        width: root.contentWidth
        height: root.height

        Row { id: row; width: root.contentWidth; onPositioningComplete: root.showChecked() }
    }
}
