pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Lists
import Talvoro.Ui

/// A field that holds records of a list: one, or `several`. Bind `records` and follow `picked`. One that is not `clearable`
/// can only be replaced. In the list a click chooses, and one with the right button edits; one on what is chosen already leaves it.
PickerField {
    id: root

    required property RecordList list
    property var records: [] ///< as maps
    property bool several: false
    property var where: ({}) ///< values that offered records have
    property string emptyText: Object.keys(where).length > 0 ? qsTrId("none of them fits here") : qsTrId(list.kind.emptyText)
    property bool needed: !clearable ///< somebody can't do his work without it, so he may choose what he may not open elsewhere
    property bool unusedToo: false ///< what is no longer in use can be picked, to find where it was used
    property bool addable: true ///< new ones can be made here, by those who may
    property var nameOf: record => root.list.titleOf(record) ///< for records whose names lie in no field
    signal picked(records: var)

    readonly property bool offered: needed || list.canShow
    readonly property bool addOffered: addable && list.canAddWhilePicking && String(list.kind.form) !== ""
    property Popup _popup: null ///< the open one
    property var _chosen: null  ///< ids, until their records are there

    function idOf(record: var): string { return record[root.list.kind.idField] }
    function pick(ids: var) {
        root._chosen = ids
        root.givePicked()
    }
    /// Opens the form of a new record, which is picked once it is saved.
    function add(preset: var) {
        root._popup?.close()
        Forms.open(root.list, "", record => root.picked(root.several ? root.records.concat(record) : [record]), preset)
    }
    function addNamed(text: string) { root.add(text === "" ? {} : { [root.list.kind.titleField.split(" ")[0]]: text }) }
    function givePicked() {
        const ids = root._chosen
        if (!ids || !root.list.provide(ids.filter(id => !root.records.some(record => root.idOf(record) === id))))
            return
        root._chosen = null
        root.picked(ids.map(id => root.records.find(record => root.idOf(record) === id) ?? root.list.record(id)))
    }

    clearable: true
    text: {
        if (!offered && records.length === 0)
            return qsTrId("You don't have permissions")
        if (records.length > 1)
            return records.length + " " + qsTrId("selected")
        const title = records.length === 1 ? root.nameOf(records[0]) : ""
        return list.kind.translated ? qsTrId(title) : title
    }
    tail: IconButton {
        visible: root.addOffered
        height: Theme.rowHeight
        icon { name: "plus"; width: 24; color: Theme.primary }
        text: qsTrId("add")
        onClicked: root.addNamed(root._popup?.view?.missing() ?? "")
    }
    onCleared: root.picked([])
    onClicked: {
        if (root._popup) {
            root._popup.close()
            return
        }
        root._popup = popupComponent.createObject(root)
        root._popup.open()
    }

    Binding { target: root; property: "enabled"; value: false; when: !root.offered } // whatever else it depends on
    Connections {
        target: root.list

        function onLoadingChanged() { if (root.list.loaded) root.givePicked() }
    }
    Component {
        id: popupComponent

        FieldPopup {
            id: popup

            readonly property RecordsView view: place.item as RecordsView
            readonly property real shownRow: view?.view?.currentItem?.height ?? 0
            property real rowHeight: Theme.rowHeight + 1 ///< of the rows with two lines, once there is one

            width: Math.max(root.width, 320)
            wantedHeight: Theme.toolbarHeight + rowHeight * Math.max(2, Math.min(root.list.count, 6))
            onShownRowChanged: popup.rowHeight = Math.max(popup.rowHeight, popup.shownRow)
            closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutsideParent
            onAboutToShow: popup.view.selection.ids = root.records.map(record => root.idOf(record))
            onOpened: popup.view.show(popup.view.selection.ids[0] ?? "")
            onAboutToHide: root._popup = null
            onClosed: popup.destroy()

            contentItem: ComponentLoader { id: place; focus: true; component: String(root.list.kind.picker) === "" ? plain : Qt.createComponent(root.list.kind.picker) }

            Component {
                id: plain

                RecordsView {
                    id: view

                    focus: true
                    list: root.list
                    selection: Selection { list: root.list }
                    viewType: "list"
                    onViewTypeChosen: type => viewType = type

                    RightClick { onTapped: event => view.editAt(event.position) }
                }
            }
            Binding { target: popup.view; property: "several"; value: root.several }
            Binding { target: popup.view; property: "unusedToo"; value: root.unusedToo }
            Binding { target: popup.view; property: "where"; value: root.where }
            Binding { target: popup.view; property: "emptyText"; value: root.emptyText }
            Binding { target: popup.view?.selection ?? null; property: "keepsEdited"; value: true }
            Connections {
                target: popup.view?.selection ?? null

                function onChanged() {
                    const selection = popup.view.selection
                    if (!popup.visible)
                        return
                    if (root.several || selection.count > 0)
                        root.pick(selection.ids)
                    if (!root.several)
                        popup.close()
                }
            }
            Connections {
                target: popup.view

                function onOpened(id: string) {
                    const selection = popup.view.selection
                    if (!selection.contains(id))
                        root.several ? selection.toggleSelection(id) : selection.toggleSingleSelection(id)
                    popup.close()
                }
                function onMissed(text: string) {
                    if (root.addOffered)
                        root.addNamed(text)
                }
            }
        }
    }
}
