import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// Holds one price list. Those that the item's other prices stand in can't be chosen.
RecordPicker {
    id: root

    property var priceList: null
    property var taken: [] ///< ids
    signal chosen(priceList: var)

    list: Session.lists.prices
    clearable: false
    records: priceList ? [priceList] : []
    where: {
        const free = list.loaded ? list.ids().filter(id => !taken.includes(id)) : []
        return { id: free.length > 0 ? free : [""] } // an empty list would let all through
    }
    onPicked: records => root.chosen(records[0])
}
