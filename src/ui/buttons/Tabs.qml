pragma ComponentBehavior: Bound

import QtQuick

/// Pages that share a place. Each has a `title` and an `icon`, by which the strip above them offers it.
FocusScope {
    id: root

    default property alias pages: area.data
    property int current: 0

    readonly property bool roomy: width >= 700
    readonly property alias area: area
    readonly property int count: area.children.length
    readonly property Item page: area.children[current] ?? null

    function choose(index: int) {
        if (index < 0 || index >= strip.count)
            return
        root.current = index
        strip.currentItem.forceActiveFocus(Qt.TabFocusReason)
    }
    function showCurrent() {
        for (let i = 0; i < area.children.length; ++i) {
            area.children[i].anchors.fill = area
            area.children[i].visible = i === root.current
        }
    }

    implicitHeight: strip.height + 1 + Math.max(0, ...Array.from(area.children).map(page => (page as Flickable)?.contentHeight ?? page.implicitHeight))
    onCurrentChanged: root.showCurrent()
    Component.onCompleted: root.showCurrent()

    ListView {
        id: strip

        anchors { top: parent.top; left: parent.left; right: parent.right }
        height: Theme.toolbarHeight
        focus: true
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: false
        clip: true
        highlightMoveDuration: Theme.calm
        model: area.children.length
        currentIndex: root.current
        delegate: Tab {
            required property int index
            readonly property var page: area.children[index]

            width: root.roomy ? Math.floor(Math.min(root.width, 800) / ListView.view.count) : implicitWidth
            text: page.title
            icon.name: page.icon
            checked: index === root.current
            onClicked: root.current = index
            Keys.onLeftPressed: root.choose(index + (mirrored ? 1 : -1))
            Keys.onRightPressed: root.choose(index + (mirrored ? -1 : 1))
        }

        SidewaysWheel { view: strip }
    }
    Rule { id: line; anchors { top: strip.bottom; left: parent.left; right: parent.right } }
    Item { id: area; anchors { top: line.bottom; bottom: parent.bottom; left: parent.left; right: parent.right } }
}
