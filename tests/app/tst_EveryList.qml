import QtQuick
import Talvoro.Session
import Talvoro.Ui

EverythingTestCase {
    id: root

    name: "EveryList"

    Component { id: picker; RecordPicker { width: 300 } }

    function test_list_data() { return root.inEachLanguage(Session.lists.keys()) }
    function test_list(data) {
        Translator.setLocale(data.locale)
        const list = Session.lists[data.name]
        list.load()
        tryVerify(() => list.loaded && !list.loading)
        if (String(list.kind.form) !== "") {
            root.tryOut(() => Forms.open(list, "", null))
            if (list.count > 0)
                root.tryOut(() => Forms.open(list, list.ids()[0], null))
        }
        if (String(list.kind.filterForm) !== "")
            root.tryOut(() => Forms.openFilters(list, list.where, null))
        const field = createTemporaryObject(picker, root.sessionPage, { list: list })
        root.tryOut(() => field.clicked())
    }
}
