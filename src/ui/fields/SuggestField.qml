pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// A line to type in that also offers texts. While the user types, it offers those in which that occurs.
TextField {
    id: root

    property var offered: []

    property bool _open: false
    property bool _typed: false ///< since the list has opened
    property int _marked: -1    ///< the offer that the arrow keys are on
    readonly property var _shown: offered.filter(offer => !_typed || offer.toLowerCase().includes(text.toLowerCase()))

    function open() {
        root._typed = false
        root._open = true
    }
    function choose(offer: string) {
        root._open = false
        root.text = offer
        root.textEdited()
        root._open = false
    }
    function mark(steps: int) {
        if (root._open)
            root._marked = Math.max(-1, Math.min(root._shown.length - 1, root._marked + steps))
        else
            root.open()
    }

    on_OpenChanged: root._marked = -1
    onTextEdited: {
        root._typed = true
        root._open = root.text !== "" && !root.offered.includes(root.text) // else there is nothing to help with, as when a scan was taken back
        root._marked = -1
    }
    onActiveFocusChanged: if (!activeFocus) root._open = false
    Keys.onDownPressed: root.mark(1)
    Keys.onUpPressed: root.mark(-1)
    Keys.onPressed: event => {
        const enter = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
        event.accepted = popup.visible && (event.key === Qt.Key_Escape || (enter && root._marked >= 0))
        if (event.accepted && enter)
            root.choose(root._shown[root._marked])
        else if (event.accepted)
            root._open = false
    }

    tail: IconButton {
        visible: root.offered.length > 0
        focusPolicy: Qt.NoFocus
        icon.name: "caret-down"
        text: qsTrId("select")
        onClicked: {
            root.forceActiveFocus(Qt.MouseFocusReason)
            root._open ? root._open = false : root.open()
        }
    }

    FieldPopup {
        id: popup

        width: root.width
        wantedHeight: Math.min(200, root._shown.length * Theme.rowHeight)
        focus: false
        closePolicy: T.Popup.NoAutoClose
        visible: root._open && root._shown.length > 0 && root.activeFocus

        contentItem: ListView {
            model: root._shown
            currentIndex: root._marked
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: ScrollBar {}
            delegate: ListRow {
                required property int index
                required property string modelData

                width: ListView.view.width
                text: modelData
                highlighted: index === root._marked
                ruled: false
                focusPolicy: Qt.NoFocus
                onClicked: root.choose(modelData)
            }
        }
    }
}
