import QtQuick
import QtQuick.Templates as T

/// The rows of a list, each a `ViewRow`, which are used again for those that come into view.
ListView {
    /// Its model, which isn't given to `model` itself: that would take rows that wait to be used again, and they still show what the
    /// model before had at their place. So these go first.
    property var rows
    onRowsChanged: {
        reuseItems = false
        model = rows
        reuseItems = true
    }

    focus: true
    clip: true
    Accessible.role: Accessible.List
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 0 // rows made ahead don't survive another search; reused ones come as fast
    reuseItems: true
    highlightMoveDuration: 0 // the way to the end of a long list would take minutes
    T.ScrollBar.vertical: ScrollBar {}
}
