pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// The figures of a shift: what it has changed in each fund account, what was sold, bought and spent, and the money that moved.
Column {
    id: root

    required property var part ///< of a `ShiftHolder`
    readonly property bool roomy: width >= 560
    readonly property int places: { // of the largest figure, with its minus
        const figures = !part ? [] : [part.balance ?? 0].concat(part.incoming.concat(part.outgoing, part.moved).map(line => line.total),
                                                           part.accounts.concat(...part.moved.map(money => money.accounts)).map(account => account.value))
        return Math.max(...figures.map(figure => String(Math.trunc(figure)).length), 1)
    }

    spacing: 20

    component Bills: Column {
        id: bills

        property var lines: []
        property color tone
        property string icon

        width: root.roomy ? Math.floor((root.width - 40) / 2) : root.width

        Icon { anchors.left: parent.left; name: bills.icon; size: 24; style: "duotone"; color: bills.tone }
        Repeater {
            model: bills.lines
            delegate: Column {
                id: line

                required property var modelData

                width: bills.width

                AmountRow { width: parent.width; places: root.places; name: line.modelData.title; value: line.modelData.total; tone: bills.tone; size: Theme.textSize; strong: true }
                AmountRow { visible: !!line.modelData.discount; width: parent.width; places: root.places; minor: true; name: qsTrId("discount:"); value: line.modelData.discount ?? 0 }
            }
        }
    }

    Column { // first, because it is what is asked for every evening
        visible: root.part?.balance !== undefined
        width: parent.width

        AmountRows { visible: true; places: root.places; title: qsTrId("money moved in the shift"); amounts: root.part?.accounts ?? []; size: Theme.titleSize }
        AmountRow { width: parent.width; places: root.places; name: qsTrId("total"); value: root.part?.balance ?? 0; tone: Theme.primary; size: Theme.titleSize; strong: true }
        DoubleRule { width: parent.width }
    }
    Flow {
        width: parent.width
        spacing: root.roomy ? 40 : 16

        Bills { lines: root.part?.incoming ?? []; tone: Theme.good; icon: "trend-up" }
        Bills { lines: root.part?.outgoing ?? []; tone: Theme.bad; icon: "trend-down" }
    }
    Rule { width: parent.width }
    Flow {
        id: moved

        width: parent.width
        spacing: root.roomy ? 32 : 20

        Repeater {
            model: root.part?.moved ?? []
            delegate: Column {
                id: money

                required property var modelData
                readonly property color tone: Theme[modelData.tone]

                width: root.roomy ? Math.floor((moved.width - 64) / 3) : moved.width

                Row {
                    anchors.left: parent.left
                    spacing: 8

                    Icon { name: money.modelData.icon; color: money.tone; anchors.verticalCenter: parent.verticalCenter }
                    Label { text: money.modelData.title; font { pixelSize: Theme.textSize; weight: Font.Bold } }
                }
                AmountRow { width: parent.width; places: root.places; name: qsTrId("total"); value: money.modelData.total; tone: money.tone; size: Theme.textSize; strong: true }
                AmountRows { places: root.places; title: qsTrId("Fund Accounts"); amounts: money.modelData.accounts }
                AmountRows { places: root.places; title: qsTrId("Payment Methods"); amounts: money.modelData.methods }
            }
        }
    }
}
