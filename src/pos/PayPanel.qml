pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Pos
import Talvoro.Session
import Talvoro.Ui

/// The column of buttons beside the bill. The methods between the fixed ones scroll when they are too many for a low window.
Item {
    id: root

    required property Till till
    property bool roomy: true
    property bool paysBack: false ///< the money leaves the shop

    readonly property int gap: roomy ? 8 : 6
    readonly property int plainCount: actions.visibleCount + methods.count + (Session.settings.debtAllowed ? 2 : 1)
    readonly property int tallCount: till.defaultMethod ? 2 : 1
    readonly property real free: height - 17 - (plainCount + tallCount) * gap
    /// A plain button's part of the height. The tall ones have three, or what a low window leaves them.
    readonly property int share: Math.max(Theme.rowHeight, free / (plainCount + 3 * tallCount))
    readonly property int tallHeight: Math.max(88, Math.min(3 * share, (free - plainCount * share) / tallCount))

    function nameOf(method: string): string { return root.paysBack ? Translator.filled(qsTrId("give back {method}"), { method: qsTrId(method) }) : qsTrId(method) }

    PayButton {
        id: add

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 8 }
        height: root.tallHeight
        tall: true
        kind: PayButton.New
        icon.name: "plus"
        text: qsTrId("new sale")
        onClicked: root.till.openSale()
    }
    Column {
        id: actions

        readonly property int visibleCount: 1 + (Session.settings.enableKitchenConfirm ? 1 : 0) + (Session.settings.enableDrawerButton ? 1 : 0)

        anchors { left: add.left; right: add.right; top: add.bottom; topMargin: root.gap }
        spacing: root.gap

        PayButton { width: parent.width; height: root.share; icon.name: mirrored ? "arrow-u-up-right" : "arrow-u-up-left"; text: qsTrId("return"); onClicked: root.till.openReturn() }
        PayButton { visible: Session.settings.enableKitchenConfirm; enabled: !root.paysBack; width: parent.width; height: root.share; icon.name: "check"; text: qsTrId("send to the kitchen"); focusPolicy: Qt.StrongFocus; onClicked: root.till.confirm() }
        PayButton { visible: Session.settings.enableDrawerButton; width: parent.width; height: root.share; icon.name: "cash-register"; text: qsTrId("drawer"); onClicked: root.till.openDrawer() }
        Rule { anchors { left: parent.left; right: parent.right; leftMargin: 8; rightMargin: 8 } }
    }
    ScrollArea {
        anchors { left: parent.left; right: parent.right; top: actions.bottom; topMargin: root.gap; bottom: byDefault.visible ? byDefault.top : parent.bottom; bottomMargin: byDefault.visible ? root.gap : 8 }
        contentHeight: ways.height

        Column {
            id: ways

            anchors { left: parent.left; leftMargin: 8 }
            width: root.width - 16
            spacing: root.gap

            PayButton { width: parent.width; height: root.share; icon.name: "dots-three-circle"; text: qsTrId("payWith"); onClicked: root.till.pay() }
            Repeater {
                id: methods

                model: root.till.methods
                delegate: PayButton {
                    required property var modelData

                    width: ways.width
                    height: root.share
                    icon.name: modelData.icon
                    text: root.nameOf(modelData.title)
                    keyName: modelData.shortcut
                    onClicked: root.till.pay(modelData.id)
                }
            }
            PayButton { visible: Session.settings.debtAllowed; width: parent.width; height: root.share; icon.name: "hourglass-medium"; text: qsTrId("unpaid"); onClicked: root.till.submitUnpaid() }
        }
    }
    PayButton {
        id: byDefault

        visible: root.till.defaultMethod !== null
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 8 }
        height: root.tallHeight
        tall: true
        kind: root.paysBack ? PayButton.PayBack : PayButton.Pay
        icon.name: root.till.defaultMethod?.icon ?? ""
        text: root.nameOf(root.till.defaultMethod?.title ?? "")
        keyName: root.till.defaultMethod?.shortcut ?? ""
        onClicked: root.till.pay(root.till.defaultMethod.id)
    }
}
