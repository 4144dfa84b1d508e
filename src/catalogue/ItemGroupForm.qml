import Talvoro.Session
import Talvoro.Ui

RecordForm {
    id: root

    /// What the group can lie in: neither in itself nor in a group that lies in it. An empty list would let all through.
    readonly property var places: {
        const places = list.loaded ? list.ids().filter(id => !root.isWithin(list.record(id))) : []
        return places.length > 0 ? places : [""]
    }

    function isWithin(group: var): bool { return !!group && (group.id === root.recordId || root.isWithin(group.parent)) }

    addTitle: qsTrId("addGroup")
    editTitle: qsTrId("edit group")

    FormText { key: "title"; title: qsTrId("title"); mandatory: true }
    FormPicker { key: "parent"; title: qsTrId("parent group"); list: Session.lists.itemGroups; where: ({ id: root.places }) }
    FormColour { key: "color"; title: qsTrId("color") }
    FormPicture { key: "image"; title: qsTrId("picture"); whole: true }
}
