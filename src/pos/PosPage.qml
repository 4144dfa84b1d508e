import QtQuick
import Talvoro.Catalogue
import Talvoro.Documents
import Talvoro.Pos
import Talvoro.Session
import Talvoro.Ui

/// The till: the items, the open bills, and the buttons that take the money. In a narrow window the bills slide in over the items.
///
/// What is scanned while a bill is being booked belongs to the next one.
FocusScope {
    id: root

    property bool menuOffered: false
    property int menuBadge: 0       ///< notifications not yet seen
    property real itemsShare: 0.5   ///< of the room that the items and the bill have
    property bool billWanted: false ///< in a narrow window
    signal menuClicked()

    readonly property OpenDocuments bills: Session.lists.documents.till
    readonly property bool takesBack: bills.current?.type === "SaleReturn" && !bills.waiting
    readonly property bool wide: width >= Theme.desktopWidth
    readonly property bool roomy: width >= Theme.roomyWidth
    readonly property real payWidth: Math.round(160 + 0.01 * width)
    readonly property real shared: width - payWidth - 3
    readonly property real leastWidth: Math.max(0.3 * width, 300)
    /// Its table has 500 at least, and up to 532 before the items get more than they need: the names take it all.
    readonly property real billWidth: Math.round(Math.max(516, Math.min(548, shared - leastWidth), Math.min(shared - leastWidth, shared * (1 - itemsShare))))

    function focusSearch() {
        if (root.visible && browser.visible) // else the keys would leave the page that was opened meanwhile
            browser.bar.focusSearch()
    }

    /// What is typed next is meant for the field that was clicked, if one lies there.
    function turnToBill(x: real, y: real) {
        root.bills.turnToCurrent()
        let item = body.childAt(x, y)
        while (item && !(item as TextField)) {
            const place = body.mapToItem(item, x, y)
            item = item.childAt(place.x, place.y)
        }
        if (item?.enabled)
            item.forceActiveFocus(Qt.MouseFocusReason)
    }

    focus: true

    Rectangle { anchors.fill: parent; color: Theme.ground }
    Till {
        id: till

        onFinished: {
            root.billWanted = false
            browser.bar.searchText = "" // the last code would hide the items from the next customer
            root.focusSearch()
        }
    }

    Connections {
        target: root.bills

        function onCurrentChanged() { till.closeNews() }
    }
    Connections {
        target: root.bills.current

        function onLineTouched() { till.closeNews() }
    }
    ItemsBrowser {
        id: browser

        anchors { left: parent.left; top: parent.top; bottom: news.top }
        width: root.wide ? root.shared - root.billWidth : parent.width
        visible: root.wide || !root.billWanted || slide.running
        focus: true
        place: "POSPage"
        selecting: !root.wide
        groupsEditable: !root.wide
        where: ({ onlySalable: !root.takesBack }) // what is no longer sold may still come back
        emptyNote: !list.canShow || !list.canAdd ? "" : Translator.filled(qsTrId("where items are added: {place}"), { place: Navigation.settings.some(entry => entry.key === "items") ? qsTrId("Additional options") : qsTrId("menu") })
        scanner.onBegun: scan => root.bills.expectItem(scan, browser.scanner)
        scanner.onEnded: scan => root.bills.expectNoMore(scan)
        onPicked: (item, scan) => root.bills.addItem(item, scan)
        bar.lead: IconButton {
            visible: root.menuOffered
            size: Theme.rowHeight
            icon { name: "list"; width: 24 }
            text: qsTrId("menu")
            onClicked: root.menuClicked()

            Badge { visible: root.menuBadge > 0; text: root.menuBadge; anchors { right: parent.right; top: parent.top; margins: 3 } }
        }
        bar.tail: IconButton {
            visible: !root.wide
            size: Theme.rowHeight
            icon { name: "shopping-cart"; width: 24 }
            text: qsTrId("cart")
            onClicked: root.billWanted = true

            Badge { visible: root.bills.current?.lineCount > 0 && !root.bills.waiting; color: Theme.primary; text: root.bills.current?.lineCount ?? 0; anchors { right: parent.right; top: parent.top; margins: 3 } }
        }
    }
    MessageRoom { id: news; visible: !counter.shown; anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: 8; rightMargin: 8 } }
    ScanTarget { view: browser.visible ? null : counter; onScanned: (code, whole) => browser.scan(code, whole) }
    Item {
        visible: root.wide
        anchors { left: browser.right; top: parent.top; bottom: parent.bottom }
        width: 2

        Rectangle { anchors.fill: parent; color: Theme.rule }
        MouseArea {
            anchors { fill: parent; margins: -4 }
            cursorShape: Qt.SplitHCursor
            onPositionChanged: event => {
                const place = mapToItem(root, event.x, 0).x
                root.itemsShare = (LayoutMirroring.enabled ? root.width - place : place) / root.shared
            }
        }
    }
    Item {
        id: counter

        readonly property bool shown: root.wide || root.billWanted

        anchors { top: parent.top; bottom: parent.bottom; right: parent.right; rightMargin: shown ? 0 : -width }
        width: root.wide ? root.billWidth + 1 + root.payWidth : parent.width
        visible: shown || slide.running

        Behavior on anchors.rightMargin { enabled: !root.wide; NumberAnimation { id: slide; duration: Theme.calm; easing.type: Easing.OutCubic } }

        Rectangle { anchors.fill: parent; color: Theme.ground }
        IconButton {
            id: back

            visible: !root.wide
            anchors { left: parent.left; top: parent.top }
            size: Theme.toolbarHeight
            icon.name: mirrored ? "arrow-right" : "arrow-left"
            text: qsTrId("items")
            onClicked: root.billWanted = false
        }
        BillTabs {
            id: tabs

            bills: root.bills
            anchors { left: root.wide ? parent.left : back.right; leftMargin: root.wide ? 20 : 4; right: line.left; rightMargin: 20; top: parent.top; topMargin: 8 }
        }
        WaitingOrders { id: waiting; anchors { left: parent.left; right: line.left; top: tabs.bottom; leftMargin: 8; rightMargin: 8 } }
        Sheet {
            anchors { left: parent.left; right: line.left; top: waiting.bottom; topMargin: waiting.visible ? 8 : 0; bottom: parent.bottom; leftMargin: 8; rightMargin: 8; bottomMargin: 8 }

            Column {
                id: remarks

                width: parent.width

                Remark { text: root.bills.current?.copyNote ?? "" }
                Remark { text: root.bills.current?.locked ? qsTrId("only to be paid") : "" }
            }
            BillEditorBody { id: body; anchors { left: parent.left; right: parent.right; top: remarks.bottom; bottom: parent.bottom } enabled: !root.bills.waiting; document: root.bills.current; headerShown: false }
            BillOnHold {
                id: hold

                visible: root.bills.waiting
                anchors.fill: parent
                onVisibleChanged: root.focusSearch() // not in a field of the bill that was there before
                onClicked: root.turnToBill(hold.pressX, hold.pressY)
            }
        }
        Rule { id: line; anchors { right: pay.left; top: parent.top; bottom: parent.bottom } }
        PayPanel { id: pay; till: till; roomy: root.roomy; paysBack: root.takesBack; anchors { right: parent.right; top: parent.top; bottom: parent.bottom } width: root.payWidth }
    }
}
