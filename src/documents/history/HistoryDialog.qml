import QtQuick
import Talvoro.Ui

/// How something came about in a period, movement by movement, from what was there at its start.
Dialog {
    id: root

    property string title
    property string initial      ///< what was there, in words
    property var period: ({})    ///< as `HistoryPeriodDialog` answers it
    property bool newestFirst: false
    property bool pending: false ///< the movements are on their way
    property string error        ///< why they don't come
    property int count: 0        ///< of the movements that are shown
    property string emptyText
    property Component table
    signal retried()

    function dateText(date: var): string { return date ? Dates.formatDateTime(date, Translator.locale, "E yyyy/MM/dd a HH:mm") : "" } // a row may wait to be used again
    function sideText(name: string, date: var): string { return date ? name + ": " + root.dateText(new Date(date)) : "" }

    width: Math.min(1100, windowWidth - 32)
    height: windowHeight - 64

    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.title

        Heading {
            id: heading

            anchors { left: parent.left; leftMargin: 24; right: filters.left; rightMargin: 16; top: parent.top }
            height: 64
            text: root.title
            wrapMode: Text.Wrap
            maximumLineCount: 2
        }
        Button {
            id: filters

            anchors { right: closing.left; rightMargin: 12; verticalCenter: heading.verticalCenter }
            icon.name: "calendar-blank"
            text: qsTrId("Edit Filters")
            onClicked: Forms.show("Documents/HistoryPeriodDialog", { period: root.period }, period => root.period = period)
        }
        Button { id: closing; anchors { right: parent.right; rightMargin: 16; verticalCenter: heading.verticalCenter } focus: true; text: qsTrId("close"); onClicked: root.close() }
        Rule { id: line; anchors { left: parent.left; right: parent.right; top: heading.bottom } }
        Item {
            id: facts

            anchors { left: parent.left; right: parent.right; top: line.bottom }
            height: Theme.toolbarHeight

            Label {
                id: initial

                anchors { left: parent.left; leftMargin: 24; verticalCenter: parent.verticalCenter }
                text: root.initial
                font { pixelSize: Theme.textSize; weight: Font.Bold }
            }
            Label {
                anchors { left: initial.right; leftMargin: 24; right: order.left; rightMargin: 16; verticalCenter: parent.verticalCenter }
                text: root.sideText(qsTrId("from"), root.period.from) + "  " + root.sideText(qsTrId("to"), root.period.to)
                color: Theme.soft
            }
            CheckRow { id: order; anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter } width: 260; text: qsTrId("Descending order by date"); checked: root.newestFirst; onToggled: root.newestFirst = checked }
        }
        AsyncLoaderView {
            anchors { left: parent.left; right: parent.right; top: facts.bottom; bottom: parent.bottom; bottomMargin: 8 }
            pending: root.pending
            error: root.error
            retryOffered: true
            content: root.table
            onRetried: root.retried()
        }
        Label {
            visible: !root.pending && root.error === "" && root.count === 0
            anchors.centerIn: parent
            text: root.emptyText
            font.pixelSize: Theme.textSize
            color: Theme.soft
        }
    }
}
