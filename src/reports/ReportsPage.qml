pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Reports
import Talvoro.Session
import Talvoro.Ui

/// Everything that the shop can be asked, in groups. A click asks for what it is about, and then shows the answer.
Page {
    id: root

    readonly property var groups: Session.user.id !== undefined && Translator.locale !== "" ? Reports.groups(bar.searchText) : [] ///< read anew for another user, and in another language
    readonly property var columns: bar.width > 700 ? [[0, 3], [2], [1, 4]] : bar.width > 480 ? [[0, 2], [1, 3, 4]] : [[0, 1, 2, 3, 4]] ///< the places of their groups

    function ask(kind: string) { Forms.show("Reports/ReportForm", { kind: kind }, values => Reports.showChosen(kind, values)) }

    function enterHits() {
        if (root.groups.length > 0)
            columns.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
    }

    title: qsTrId("reports")

    ViewOptionsBar {
        id: bar

        anchors { left: parent.left; right: parent.right; top: parent.top }
        searchFocus: true
        Keys.onReturnPressed: root.enterHits()
        Keys.onEnterPressed: root.enterHits()
        Keys.onDownPressed: root.enterHits()
    }
    Paragraph {
        visible: root.groups.length === 0
        anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter; margins: 24 }
        horizontalAlignment: Text.AlignHCenter
        text: bar.searchText !== "" ? Translator.filled(qsTrId("nothing found for {text}"), { text: bar.searchText }) : qsTrId("no reports found")
        color: Theme.soft
    }
    ScrollArea {
        anchors { top: bar.bottom; bottom: parent.bottom; left: parent.left; right: parent.right }
        contentHeight: columns.height + 16

        Row {
            id: columns

            anchors { left: parent.left; right: parent.right }

            Repeater {
                model: root.columns
                delegate: Column {
                    id: column

                    required property var modelData

                    width: Math.floor(columns.width / root.columns.length)

                    Repeater {
                        model: column.modelData.map(place => root.groups[place]).filter(group => group)
                        delegate: ReportGroup { required property var modelData; width: column.width; group: modelData; onChosen: kind => root.ask(kind) }
                    }
                }
            }
        }
    }
}
