pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// Amounts by the hour as bars, the latest in view. A bar that is touched or reached by the arrow keys says what it stands for.
Item {
    id: root

    required property var hours ///< of a `DashboardHolder`
    readonly property alias count: bars.count

    readonly property real most: hours.most
    readonly property real least: hours.least
    readonly property var axisMarks: marksFor(most, least) ///< in one value: marks reckoned from a new sum and an old step are as many as the sum
    readonly property real step: axisMarks.step
    readonly property int upperSteps: axisMarks.upper
    readonly property int steps: Math.max(1, axisMarks.upper + axisMarks.lower)
    readonly property int plotHeight: height - (hours.severalDays ? 44 : 28) - (bars.scrolls ? 14 : 0)
    readonly property real unitHeight: plotHeight / steps / step ///< of an amount of 1
    readonly property real zero: unitHeight * upperSteps * step
    property real grown: 0 ///< how far the bars have come

    /// The next round number: 1, 2, 2.5 or 5 with zeros.
    function stepFor(least: real): real {
        if (least <= 0)
            return 1
        const power = Math.pow(10, Math.floor(Math.log10(least)))
        return power * [1, 2, 2.5, 5, 10].find(step => step * power >= least * 0.999)
    }
    function marksFor(most: real, least: real): var {
        const step = stepFor((most - least) / 4)
        return { step: step, upper: Math.ceil(most / step), lower: Math.ceil(-least / step) }
    }
    function timeText(time: date): string { return Dates.formatDateTime(time, Translator.locale, "Hm") }

    NumberAnimation { id: growing; target: root; property: "grown"; to: 1; duration: 1500; easing.type: Easing.OutCubic }
    Column { // as wide as its widest number
        id: axis

        anchors.left: parent.left

        Repeater {
            model: root.steps + 1
            delegate: Item {
                id: tick

                required property int index

                anchors.right: parent?.right
                width: number.implicitWidth
                height: root.plotHeight / root.steps

                Label {
                    id: number

                    y: -height / 2
                    text: Numbers.formatNumberTrimmed((root.upperSteps - tick.index) * root.step, 2)
                    font.pixelSize: Theme.hintSize
                    color: Theme.soft
                }
                Rule {
                    anchors { left: parent.right; leftMargin: 8 }
                    width: bars.width
                    color: tick.index === root.upperSteps ? Theme.ink : Theme.rule
                }
            }
        }
    }
    Label { anchors { left: parent.left; bottom: parent.bottom } text: Theme.currencySign; font.pixelSize: Theme.hintSize; color: Theme.soft }
    ListView {
        id: bars

        readonly property real room: root.width - axis.width - 8
        readonly property int most: Math.max(1, Math.floor(room / 20)) ///< bars in view
        readonly property bool scrolls: count > most
        readonly property real slotWidth: scrolls ? Math.floor(room / most) : Math.min(96, room / Math.max(1, count))
        readonly property int labelled: Math.ceil(40 / slotWidth) ///< every how many bars there is room for the hour

        anchors { left: axis.right; leftMargin: 8; top: parent.top; bottom: parent.bottom }
        width: scrolls ? slotWidth * most : room // whole bars
        snapMode: ListView.SnapToItem
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        activeFocusOnTab: true
        currentIndex: -1
        highlightMoveDuration: 0
        model: root.hours
        Accessible.role: Accessible.Chart
        Accessible.name: qsTrId("sales over time")
        T.ScrollBar.horizontal: ScrollBar { visible: bars.scrolls; snapMode: T.ScrollBar.SnapAlways; stepSize: 1 / Math.max(1, bars.count) }
        onWidthChanged: settling.start() // the menu was opened beside it
        onCountChanged: {
            bars.currentIndex = -1
            bars.positionViewAtEnd()
            if (root.grown === 0 && bars.count > 0)
                growing.start()
        }
        delegate: Item {
            id: bar

            required property int index
            required property date time
            required property real value
            required property bool startsDay
            readonly property bool picked: ListView.isCurrentItem
            readonly property real peak: column.y
            readonly property bool inView: Math.abs(2 * (x - bars.contentX) + width - bars.width) < bars.width ///< else its texts would reach into it

            /// Where a text below the bar begins: in the middle, or so that all of it is seen with the first and the last bar, too.
            function placeFor(width: real): real { return width <= bar.width ? (bar.width - width) / 2 : Math.min(0, (bars.count - bar.index) * bar.width - width) }

            width: bars.slotWidth
            height: bars.height
            Accessible.role: Accessible.StaticText
            Accessible.name: root.timeText(time) + ": " + Numbers.formatNumberTrimmed(value, 2)

            Item { // clips the rounded foot
                id: column

                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.round(parent.width * 0.7)
                height: Math.round(Math.abs(bar.value) * root.unitHeight * root.grown)
                y: bar.value < 0 ? root.zero : root.zero - height
                clip: true

                Rectangle {
                    width: parent.width
                    height: parent.height + 8
                    y: bar.value < 0 ? -8 : 0
                    radius: Theme.controlRadius
                    color: Qt.alpha(bar.value < 0 ? Theme.bad : Theme.primary, bar.picked ? 1 : 0.5)
                }
            }
            Label { visible: bar.inView; y: root.plotHeight + 8; anchors { left: parent.left; leftMargin: bar.placeFor(implicitWidth) } text: bar.index % bars.labelled === 0 ? root.timeText(bar.time) : ""; font { pixelSize: Theme.hintSize; weight: bar.picked ? Font.Bold : Font.Normal } color: bar.picked ? Theme.ink : Theme.soft; Accessible.ignored: true }
            Label { visible: bar.startsDay && bar.inView; y: root.plotHeight + 24; anchors { left: parent.left; leftMargin: Math.min(0, bar.placeFor(implicitWidth)) } text: bar.startsDay ? Dates.formatDateTime(bar.time, Translator.locale, "d MMM") : ""; font { pixelSize: Theme.hintSize; weight: Font.Bold } color: Theme.soft }
            TapHandler { onTapped: bars.currentIndex = bar.picked ? -1 : bar.index }
        }
    }
    Timer { id: settling; interval: 0; onTriggered: bars.positionViewAtEnd() }
    Rectangle { // what the touched bar says
        id: tip

        readonly property var bar: bars.currentItem
        readonly property real centre: bar ? bars.x + bar.x - bars.contentX + bar.width / 2 : 0

        visible: !!bar
        x: Math.max(bars.x, Math.min(bars.x + bars.width - width, centre - width / 2))
        y: Math.max(0, (bar?.peak ?? 0) - height - 6)
        width: Math.max(96, words.width + 24)
        height: 46
        radius: Theme.controlRadius
        color: Theme.ink

        Column {
            id: words

            anchors.centerIn: parent
            spacing: 3

            Label { anchors.horizontalCenter: parent.horizontalCenter; text: tip.bar ? root.timeText(tip.bar.time) : ""; font.pixelSize: Theme.hintSize; color: Theme.sheet }
            Label { anchors.horizontalCenter: parent.horizontalCenter; text: Numbers.withUnit(tip.bar?.value ?? 0, 2, Theme.currencySign); font.weight: Font.Bold; color: Theme.sheet }
        }
    }
}
