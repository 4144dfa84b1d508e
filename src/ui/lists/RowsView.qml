import QtQuick
import QtQuick.Templates as T

/// The rows of a list, each a `ViewRow`, which are used again for those that come into view.
ListView {
    id: root

    focus: true
    clip: true
    Accessible.role: Accessible.List
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 0 // rows made ahead don't survive another search; reused ones come as fast
    reuseItems: true
    highlightMoveDuration: 0 // the way to the end of a long list would take minutes
    onModelChanged: { // rows that wait to be used again still show those of the model before
        reuseItems = false
        reuseItems = true
    }
    T.ScrollBar.vertical: ScrollBar {}
}
