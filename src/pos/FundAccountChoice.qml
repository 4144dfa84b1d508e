import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Ui

/// Asks where the money of a payment goes, and answers the account.
DialogFrame {
    id: root

    property var offered: [] ///< ids; all accounts when there are none

    title: qsTrId("Select Fund Account")
    iconName: "wallet"
    acceptText: qsTrId("select")
    acceptEnabled: selection.count > 0
    large: true
    width: windowWidth / 2
    height: windowHeight / 2
    onAccepted: root.answer(Session.lists.fundAccounts.record(selection.ids[0]))

    Label { width: parent.width; leftPadding: 24; topPadding: 12; text: qsTrId("Where you want the money to ba saved ?"); color: Theme.soft }
    RecordsView {
        width: parent.width
        height: root.roomHeight - 200
        focus: true
        list: Session.lists.fundAccounts
        selection: Selection { id: selection; list: Session.lists.fundAccounts }
        several: false
        where: root.offered.length > 0 ? { id: root.offered } : ({})
        viewType: "grid"
        onViewTypeChosen: type => viewType = type
        onOpened: id => root.answer(list.record(id))
    }
}
