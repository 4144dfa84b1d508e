/// What a record lies in, which is another one of its kind: neither itself nor one that lies in it.
FormPicker {
    id: root

    readonly property var places: {
        const places = root.list.count > 0 ? root.list.ids().filter(id => !root.isWithin(root.list.record(id))) : []
        return places.length > 0 ? places : [""] // an empty list would let all through
    }

    function isWithin(record: var): bool { return !!record && (record.id === root.editor?.recordId || root.isWithin(record.parent)) }

    key: "parent"
    where: ({ id: root.places })
}
