pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Printing
import Talvoro.Ui

/// Shows the pages of a preview under each other, as large as the place allows.
Rectangle {
    id: root

    required property PaperPreview preview
    property bool whole: false ///< each page fits into the view
    property real largest: 2   ///< how much larger than on paper it may get
    property bool waiting: preview.busy ///< for the first page

    readonly property alias keys: keys ///< for a page on which something else has the focus
    readonly property Printing painter: Printing ///< must be there before the first picture is asked for

    color: Theme.sunk

    ListView {
        id: pages

        anchors.fill: parent
        bottomMargin: 24
        spacing: 24
        clip: true
        focus: true
        boundsBehavior: Flickable.StopAtBounds
        cacheBuffer: 0
        activeFocusOnTab: true
        keyNavigationEnabled: false
        highlightFollowsCurrentItem: false
        Accessible.role: Accessible.List
        onContentYChanged: { // the page in view has the focus, so that a screen reader reads it out
            const seen = pages.indexAt(0, pages.contentY + pages.height / 2)
            if (seen >= 0)
                pages.currentIndex = seen
        }
        Keys.forwardTo: ScrollKeys { id: keys; view: pages }
        model: root.preview.pages.length
        delegate: Item {
            id: place

            required property int index
            readonly property var page: root.preview.pages[index] ?? { source: "", width: 1, height: 1 }
            readonly property real widthFactor: (pages.width - 48) / page.width
            readonly property real factor: Math.min(root.largest * 96 / 72, root.whole ? Math.min(widthFactor, (pages.height - 48) / page.height) : widthFactor)

            width: pages.width
            height: Math.round(page.height * factor)
            Accessible.role: Accessible.Document
            Accessible.name: page.text ?? ""

            Rectangle {
                anchors.centerIn: parent
                width: Math.round(place.page.width * place.factor)
                height: parent.height
                color: "white"

                Shadow {}
                Rectangle { anchors.fill: parent; color: "white" }
                Image { id: shown; anchors.fill: parent; sourceSize.width: next.sourceSize.width } // until the next one is painted
                Image {
                    id: next

                    anchors.fill: parent
                    asynchronous: true
                    sourceSize.width: Math.round(width * Theme.pixelScale)
                    source: place.page.source
                    onStatusChanged: if (status === Image.Ready) shown.source = source
                }
            }
        }
        T.ScrollBar.vertical: ScrollBar {}

        Binding on topMargin { delayed: true; value: Math.max(24, (pages.height - pages.contentHeight) / 2) } // at once, it would lay out what it is reckoned from
    }
    Spinner { anchors.centerIn: parent; visible: root.waiting && pages.count === 0 && root.preview.error === ""; size: 32; color: Theme.primary }
    Problem { anchors { left: parent.left; right: parent.right; margins: 24; verticalCenter: parent.verticalCenter } text: root.preview.error }
}
