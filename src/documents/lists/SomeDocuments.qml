import QtQuick
import Talvoro.Documents
import Talvoro.Session

/// Documents that another page shows. One that is opened here is edited on the documents page.
DocumentsView {
    id: root

    signal leaving()

    Connections {
        target: Session.lists.documents.opened
        enabled: root.visible

        function onCurrentChanged() {
            if (Session.lists.documents.opened.current && Navigation.open("documents"))
                root.leaving()
        }
    }
}
