pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Catalogue
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The till: the items, the open bills, and the buttons that take the money. In a narrow window the bills slide in over the items.
///
/// Codes are heard wherever the focus is, and go to the bill that is open once all that was begun before is done.
FocusScope {
    id: root

    property bool menuOffered: false
    property int menuBadge: 0
    signal menuClicked()

    readonly property OpenDocuments bills: Session.lists.documents.till
    readonly property bool wide: width >= Theme.desktopWidth
    readonly property bool large: width >= 1300
    property real share: 0.5      ///< of the items beside the bill
    property bool billWanted: false ///< in a narrow window

    Rectangle { anchors.fill: parent; color: Theme.ground }
    Till {
        id: till

        onBooked: {
            root.billWanted = false
            browser.focusSearch()
        }
    }
    ScannerKeys {
        search: browser.search
        onScanned: code => scanner.submit(code)
        onMissed: SoundCues.play(SoundCues.Error)
    }
    ItemScanner {
        id: scanner

        onFound: item => root.bills.addItem(item)
        onUnknown: SoundCues.play(SoundCues.Error)
    }
}
