pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Lists
import Talvoro.Ui

/// Asks for one record of a list and answers it. `row` shows one; it calls `pick`.
Dialog {
    id: root

    required property RecordList list
    required property Component row
    property string title
    property string emptyText

    function pick(id: string) { root.answer(root.list.record(id)) }

    width: Math.min(500, windowWidth - 32)
    height: Math.min(heading.height + 1 + Math.max(192, (place.item as ListView)?.contentHeight ?? 0) + 73, windowHeight - 32)
    onAboutToShow: root.list.load()

    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.title

        Heading {
            id: heading

            anchors { left: parent.left; right: parent.right; top: parent.top; leftMargin: 24; rightMargin: 24 }
            height: 64
            text: root.title
        }
        Rule { id: line; anchors { top: heading.bottom; left: parent.left; right: parent.right } }
        AsyncLoaderView {
            id: place

            anchors { top: line.bottom; bottom: end.top; left: parent.left; right: parent.right }
            focus: true
            pending: !root.list.loaded
            error: root.list.loaded ? "" : root.list.error
            retryOffered: true
            onRetried: root.list.load()

            ListView {
                focus: true
                clip: true
                Accessible.role: Accessible.List
                boundsBehavior: Flickable.StopAtBounds
                model: root.list
                delegate: root.row
                T.ScrollBar.vertical: ScrollBar {}
            }
        }
        Column {
            visible: root.list.loaded && root.list.count === 0
            anchors.centerIn: place
            width: place.width - 48
            spacing: 16

            Icon { anchors.horizontalCenter: parent.horizontalCenter; name: "printer"; style: "duotone"; size: 48; color: Theme.soft }
            Paragraph { width: parent.width; horizontalAlignment: Text.AlignHCenter; text: root.emptyText; color: Theme.soft }
            Button {
                visible: root.list.canAdd && String(root.list.kind.form) !== ""
                anchors.horizontalCenter: parent.horizontalCenter
                implicitHeight: Theme.rowHeight
                text: qsTrId("add")
                icon.name: "plus"
                onClicked: Forms.open(root.list, "", record => root.answer(record))
            }
        }
        Rule { id: end; anchors { left: parent.left; right: parent.right; bottom: cancel.top; bottomMargin: 12 } }
        Button {
            id: cancel

            anchors { right: parent.right; rightMargin: 24; bottom: parent.bottom; bottomMargin: 12 }
            width: 120
            implicitHeight: Theme.rowHeight
            text: qsTrId("cancel")
            onClicked: root.close()
        }
    }
}
