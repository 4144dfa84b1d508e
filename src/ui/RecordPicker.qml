pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Data

/// A field that holds records of a list: one, or `several`. Bind `records` and follow `picked`.
PickerField {
    id: root

    required property RecordList list
    property var records: [] ///< as maps
    property bool several: false
    property var where: ({}) ///< values that offered records have
    signal picked(records: var)

    property Popup _popup: null ///< made when it is first needed

    function pick(ids: var) { root.picked(ids.map(id => root.records.find(record => record.id === id) ?? root.list.record(id))) }

    text: records.length === 0 ? "" : records.length === 1 ? qsTrId(records[0][list.kind.titleField]) : records.length + " " + qsTrId("selected")
    tail: IconButton {
        visible: root.list.canAdd && String(root.list.kind.form) !== ""
        icon { name: "plus"; width: 24; color: Theme.primary }
        text: qsTrId("add")
        onClicked: Forms.open(root.list, "", record => root.picked(root.several ? root.records.concat(record) : [record]))
    }
    onClicked: {
        root._popup = root._popup ?? popupComponent.createObject(root)
        root._popup.open()
    }

    Component {
        id: popupComponent

        Popup {
            id: popup

            y: Theme.rowHeight + 4
            width: Math.max(root.width, 320)
            height: 8 * Theme.rowHeight
            onAboutToShow: selection.ids = root.records.map(record => record.id)
            onOpened: view.focusSearch()

            contentItem: RecordsView {
                id: view

                list: root.list
                selection: Selection {
                    id: selection

                    list: root.list
                    onChanged: {
                        if (!popup.visible)
                            return
                        root.pick(selection.ids)
                        if (!root.several && selection.count === 1)
                            popup.close()
                    }
                }
                several: root.several
                where: root.where
                viewType: "list"
                onViewTypeChosen: type => viewType = type
                onOpened: id => {
                    if (!selection.contains(id))
                        selection.toggleSelection(id)
                    popup.close()
                }
            }
        }
    }
}
