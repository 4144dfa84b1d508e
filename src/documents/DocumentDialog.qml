pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Edits the document that is open above another page, such as a client's payment, until it is confirmed or given up.
Popup {
    id: root

    readonly property OpenDocuments opened: Session.lists.documents.above

    function leave() {
        if (root.opened.current?.changed)
            Messages.ask(qsTrId("are you sure you want to close the opened bill?"), "question", () => root.close())
        else
            root.close()
    }

    parent: T.Overlay.overlay
    anchors.centerIn: parent
    width: Math.min(1200, windowWidth - 64)
    height: Math.min(800, windowHeight - 64)
    modal: true
    closePolicy: T.Popup.NoAutoClose
    onClosed: {
        while (root.opened.current)
            root.opened.close(root.opened.current.key)
    }

    contentItem: FocusScope {
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: heading.text
        Keys.onEscapePressed: root.leave()

        Label {
            id: heading

            anchors { left: parent.left; leftMargin: 24; right: parent.right; rightMargin: 24; top: parent.top }
            height: 64
            text: root.opened.current?.displayTitle ?? ""
            font { pixelSize: Theme.titleSize; weight: Font.Bold }
            Accessible.role: Accessible.Heading
        }
        Rule { id: line; anchors { top: heading.bottom; left: parent.left; right: parent.right } }
        Repeater {
            model: root.opened
            delegate: DocumentEditor {
                anchors { top: line.bottom; bottom: parent?.bottom; left: parent?.left; right: parent?.right }
                focus: true
                onCancelled: root.leave()
            }
        }
    }

    Connections {
        target: root.opened

        function onCountChanged() { if (root.opened.count === 0) root.close() }
    }
}
