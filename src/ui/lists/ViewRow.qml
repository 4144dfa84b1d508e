import QtQuick
import QtQuick.Templates as T
import Talvoro.Lists

/// What all rows and tiles have in common. A click or the space bar chooses one, a double click or Enter opens it; where there is
/// nothing to open, Enter does what a click does.
///
/// Views use their rows again for other records. One that waits for its next record is hidden, so that nobody finds it, and what
/// it animates begins afresh while it is.
T.ItemDelegate {
    id: root

    property int position: -1 ///< of its record in the view; none for a row that says itself what a click does
    property bool opens: position >= 0 ///< by a double click
    property bool selected: false
    readonly property ItemView view: ListView.view ?? GridView.view
    readonly property RecordFilter rows: view?.model as RecordFilter
    /// In a list Tab stops at the current row and at its buttons; the arrow keys lead to the others.
    readonly property bool tabStop: !view || ListView.isCurrentItem || GridView.isCurrentItem
    /// `visualFocus` leaves out what the arrow keys of a list do.
    readonly property bool reachedByKeys: activeFocus && focusReason !== Qt.MouseFocusReason

    /// A GridView of Qt 6.4 keeps the cells of removed records and uses them again without a word: `pooled` and `reused` never come. Without
    /// `reuseItems` it leaves places empty when many cells change at once. So a cell comes back when it gets another place or record.
    function reappear() {
        if (root.GridView.view && root.position >= 0)
            root.visible = true
    }
    /// Leads on to the next record from a button that has done its work and is gone: it would still get the keys.
    function takeFocusFrom(button: Item) {
        if (!button.focus || !root.visible) // or it waits for its next record
            return
        root.view.currentIndex = Math.min(root.position + 1, root.view.count - 1)
        root.view.currentItem.focus = true
    }

    focusPolicy: tabStop || activeFocus ? Qt.StrongFocus : Qt.ClickFocus
    Accessible.name: text
    Accessible.selected: selected
    Keys.onReturnPressed: root.opens ? root.doubleClicked() : root.clicked()
    Keys.onEnterPressed: root.opens ? root.doubleClicked() : root.clicked()
    onPositionChanged: root.reappear()
    onTextChanged: root.reappear()
    onClicked: {
        if (root.position < 0)
            return
        root.view.currentIndex = root.position // the arrow keys go on from here
        root.rows?.choose(root.position)
    }
    onDoubleClicked: if (root.position >= 0) root.rows?.open(root.position)
    ListView.onPooled: visible = false
    ListView.onReused: visible = true
    ListView.onRemove: visible = false // the view may keep the one that had the focus
    GridView.onPooled: visible = false
    GridView.onReused: visible = true
    GridView.onAdd: visible = true
    GridView.onRemove: visible = false
}
