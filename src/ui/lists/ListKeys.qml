import QtQuick
import Talvoro.Lists

/// The keys of a list beside the arrows: Home, End, the paging keys, and Ctrl+A for all. Bind `Keys.forwardTo` to it.
Item {
    id: root

    required property ItemView view
    required property RecordFilter records ///< none for rows of another kind

    readonly property int rowsInView: view?.currentItem ? Math.floor(view.height / view.currentItem.height) * Math.max(1, Math.floor(view.width / view.currentItem.width)) : 1

    function stand(row: int) {
        if (root.view)
            root.view.currentIndex = Math.max(0, Math.min(root.view.count - 1, row))
    }

    Keys.onPressed: event => {
        event.accepted = true
        if (event.matches(StandardKey.SelectAll) && root.records)
            root.records.chooseAll()
        else if (event.key === Qt.Key_PageDown || event.key === Qt.Key_PageUp)
            root.stand(root.view.currentIndex + (event.key === Qt.Key_PageDown ? root.rowsInView : -root.rowsInView))
        else if (event.key === Qt.Key_Home)
            root.records ? root.records.goToFirst() : root.stand(0)
        else if (event.key === Qt.Key_End)
            root.records ? root.records.goToLast() : root.stand(root.view.count - 1)
        else
            event.accepted = false
    }

    Connections {
        target: root.records

        function onModelReset() { root.stand(0) } // another search begins at the top
        function onReached(row: int) { root.stand(row) }
    }
}
