pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Cash
import Talvoro.Session
import Talvoro.Ui

/// What a shift came to, for all users and for each of them, with the ways to its documents and reports.
FocusScope {
    id: root

    property alias end: holder.end ///< see `ShiftHolder`
    property string userId         ///< whose figures are shown; empty for all
    readonly property var part: holder.parts?.find(part => part.userId === root.userId) ?? holder.parts?.[0] ?? null
    readonly property var shifts: Session.lists.shifts

    function dateText(date: var): string { return Dates.formatDateTime(date, Translator.locale, "E yyyy/MM/dd a HH:mm") }
    function load() { if (root.visible) holder.load() }

    onVisibleChanged: root.load()
    Component.onCompleted: root.load()

    ShiftHolder { id: holder }
    Connections {
        target: Session.lists.documents

        function onAdded() { root.load() }
        function onEdited() { root.load() }
        function onRemoved() { root.load() }
    }
    Connections {
        target: root.shifts

        function onAdded() { root.load() }
        function onRemoved() { root.load() }
    }
    AsyncLoaderView {
        anchors.fill: parent
        pending: !holder.parts
        error: holder.error
        retryOffered: true
        onRetried: holder.load()

        FocusScope {
            TabStrip {
                id: strip

                anchors { left: parent.left; right: parent.right; top: parent.top }

                Repeater {
                    model: holder.parts
                    delegate: Tab {
                        required property var modelData

                        text: modelData.userId === "" ? qsTrId("All Users") : modelData.name
                        checked: modelData.userId === root.part?.userId
                        onClicked: root.userId = modelData.userId
                    }
                }
            }
            Rule { id: line; anchors { left: parent.left; right: parent.right; top: strip.bottom } }
            ScrollArea {
                id: area

                name: qsTrId("shift")
                anchors { left: parent.left; right: parent.right; top: line.bottom; bottom: parent.bottom }
                contentHeight: column.height + 32

                Column {
                    id: column

                    anchors { left: parent.left; leftMargin: 24 }
                    y: 16
                    width: Math.min(area.width - 48, 880) // else the names stand too far from their figures
                    spacing: 16

                    Flow { // each date stays whole
                        width: parent.width
                        spacing: 8

                        Repeater {
                            model: (holder.from ? [qsTrId("from") + ": " + root.dateText(holder.from)] : []).concat(qsTrId("to") + ": " + root.dateText(holder.to))
                            delegate: Label { required property string modelData; width: implicitWidth + 16; text: modelData; font.pixelSize: Theme.textSize; color: Theme.soft }
                        }
                    }
                    Label {
                        visible: holder.deletedSince > 0
                        width: parent.width
                        wrapMode: Text.Wrap
                        text: Translator.filled(qsTrId("deleted since the shift was closed: {count}"), { count: holder.deletedSince })
                        font { pixelSize: Theme.textSize; weight: Font.Bold }
                        color: Theme.warn
                    }
                    ShiftActions { width: parent.width; part: root.part; where: holder.whereDocuments(root.part?.userId ?? "") }
                    ShiftFigures { width: parent.width; part: root.part }
                }
            }
        }
    }
}
