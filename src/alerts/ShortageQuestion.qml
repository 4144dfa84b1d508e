pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Alerts
import Talvoro.Session
import Talvoro.Ui

/// Asks which items that have fallen to their minimum stock go on the list of shortages. A yes is for those that are ticked.
///
/// It stands where the page leaves room for messages, else in a corner, and no key reaches it: what is scanned or paid meanwhile
/// answers nothing. After a while it waits on the page of the shortages, to which the menus point with a badge, until somebody has
/// time. Dialogs need its place for their own buttons: it comes back after them.
Popup {
    id: root

    required property ShortageWatch watch
    property bool putAside: false ///< by the user or by time

    readonly property bool folded: putAside && !Session.lists.shortages.visited
    readonly property bool away: folded || Theme.pageCovered
    readonly property Item overlay: T.Overlay.overlay
    readonly property Item room: Theme.messageRoom
    readonly property int count: watch?.count ?? 0 // it fades away after those who sign out
    readonly property bool several: count > 1

    parent: room ?? overlay
    margins: -1 // may leave the window
    x: room ? 0 : Theme.appScale * (mirrored ? windowWidth - Theme.besidePage - 8 - width : Theme.besidePage + 8)
    y: away ? 2 * windowHeight : room ? 0 : Theme.appScale * (windowHeight - 8 - height)
    width: room ? room.width : 360
    focus: false
    closePolicy: T.Popup.NoAutoClose
    onCountChanged: if (count === 0) root.answer(false) // there is enough again
    Component.onDestruction: Theme.questionHeight = 0

    Binding { target: Theme; property: "questionHeight"; value: root.visible && !root.folded ? root.implicitHeight + 8 : 0 }

    contentItem: Item {
        implicitHeight: heading.height + place.height + (root.room ? 60 : question.height + 76)
        visible: !root.folded
        Accessible.role: Accessible.AlertMessage
        Accessible.name: heading.text

        HoverHandler { // who reads it moves the pointer, which may also have lain there before
            id: pointer

            readonly property point place: point.position

            onPlaceChanged: if (patience.running) patience.restart()
        }
        Timer { id: patience; interval: 2 * Messages.duration; running: !root.putAside && !Theme.pageCovered; onTriggered: root.putAside = true }
        Connections {
            target: root.watch

            function onFallen() {
                root.putAside = false
                if (!pointer.hovered)
                    place.positionViewAtBeginning()
                if (patience.running)
                    patience.restart()
            }
        }
        ButtonBase {
            id: heading

            anchors { left: parent.left; right: parent.right; top: parent.top }
            height: 48
            focusPolicy: Qt.NoFocus
            text: qsTrId("low stock alert")
            onClicked: root.putAside = true

            background: HoverFace { control: heading; radius: Theme.cardRadius }
            contentItem: Item {
                Icon { anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter } name: "warning"; style: "duotone"; size: 24; color: Theme.warn }
                Label { anchors { left: parent.left; leftMargin: 48; verticalCenter: parent.verticalCenter } text: heading.text; font { pixelSize: Theme.textSize; weight: Font.Bold } Accessible.ignored: true }
                Badge { anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter } text: root.count }
            }
        }
        ListView { // a first count of the whole shop may bring hundreds
            id: place

            anchors { left: parent.left; right: parent.right; top: heading.bottom }
            height: Math.min(contentHeight, root.room ? 96 : 160)
            model: root.watch
            delegate: root.several ? choice : only
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            Accessible.role: Accessible.List
            T.ScrollBar.vertical: ScrollBar {}
        }
        Component {
            id: choice

            CheckRow {
                required property int index
                required property string name
                required property string figures
                required property bool wanted

                width: ListView.view.width
                focusPolicy: Qt.NoFocus
                text: name
                detail: figures
                checked: wanted
                onToggled: root.watch.want(index, checked)
            }
        }
        Component {
            id: only

            Column {
                id: item

                required property string name
                required property string figures

                width: ListView.view.width
                leftPadding: 16
                rightPadding: 16
                spacing: 4

                Paragraph { width: parent.width - 32; text: Translator.filled(qsTrId("item {name} has reached its minimum stock level.\n\n"), { name: item.name }).trim() }
                Label { width: parent.width - 32; text: item.figures; wrapMode: Text.Wrap; color: Theme.soft }
            }
        }
        Paragraph {
            id: question

            anchors { left: parent.left; right: root.room ? buttons.left : parent.right; top: place.bottom; leftMargin: 16; rightMargin: 16 }
            topPadding: 8
            text: root.several ? qsTrId("would you like to add these items to shortages?") : qsTrId("would you like to add this item to shortages?")
        }
        Row {
            id: buttons

            anchors { right: parent.right; bottom: parent.bottom; rightMargin: 12; bottomMargin: root.room ? 6 : 12 }
            width: root.room ? 280 : parent.width - 24
            spacing: 8

            Button { width: (parent.width - 8) * 0.35; implicitHeight: Theme.rowHeight; focusPolicy: Qt.NoFocus; text: qsTrId("later"); onClicked: root.answer(false) }
            Button {
                width: (parent.width - 8) * 0.65
                implicitHeight: Theme.rowHeight
                focusPolicy: Qt.NoFocus
                enabled: root.watch?.anyWanted ?? false
                text: qsTrId("add to shortages")
                onClicked: root.answer(true)
            }
        }
    }
}
