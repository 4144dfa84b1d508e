import QtQuick
import Talvoro.Documents
import Talvoro.Session

/// Documents that another page shows: all of them at first, whatever the documents page is narrowed to. One that is opened here is edited
/// there.
DocumentsView {
    id: root

    property var _filtersOfPage: null ///< while this has its own
    signal leaving()

    function separateFilters(shown: bool) {
        const list = Session.lists?.documents
        if (shown === (root._filtersOfPage !== null) || !list)
            return
        const before = list.where
        list.where = shown ? {} : root._filtersOfPage
        root._filtersOfPage = shown ? before : null
    }

    onVisibleChanged: root.separateFilters(root.visible)
    Component.onCompleted: root.separateFilters(root.visible)
    Component.onDestruction: root.separateFilters(false)

    Connections {
        target: Session.lists.documents.opened
        enabled: root.visible

        function onCurrentChanged() {
            if (Session.lists.documents.opened.current && Navigation.open("documents"))
                root.leaving()
        }
    }
}
