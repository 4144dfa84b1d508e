pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// The documents of the shop, and those that are open for editing, each in a tab.
Page {
    id: root

    readonly property OpenDocuments opened: Session.lists.documents.opened

    /// What was not saved in it goes with it.
    function askToClose(document: OpenDocument) {
        Messages.ask(qsTrId("are you sure you want to close the opened bill?"), "question", () => root.opened.close(document.key))
    }

    title: qsTrId("management.sections.documents")
    spacious: opened.current !== null // what can be put in stands beside the document
    onChosenAgain: root.opened.currentIndex = -1
    actions: ToolButton {
        text: qsTrId("add")
        icon.name: "plus"
        enabled: Session.lists.documents.canAdd
        onClicked: Forms.show("Documents/NewDocumentDialog", {}, type => DocumentActions.openNew(type))
    }

    TabStrip {
        id: strip

        anchors { left: parent.left; right: parent.right; top: parent.top }

        lead: Tab { text: root.title; icon.name: "files"; checked: root.opened.currentIndex < 0; onClicked: root.opened.currentIndex = -1 }
        Repeater {
            model: root.opened
            delegate: Tab {
                required property OpenDocument document
                required property int index

                text: Translator.locale ? document.displayTitle : "" // mostly a word of that language
                icon.name: DocumentTypes.iconOf(document.type)
                closable: true
                checked: root.opened.current === document
                onClicked: root.opened.currentIndex = index
                onCloseClicked: root.askToClose(document)
            }
        }
    }
    Rule { id: line; anchors { left: parent.left; right: parent.right; top: strip.bottom } }
    Item {
        anchors { left: parent.left; right: parent.right; top: line.bottom; bottom: parent.bottom }

        DocumentsView {
            visible: root.opened.currentIndex < 0
            visited: root.visible
            anchors.fill: parent
            focus: visible
            filters: Session.lists.documents.where
            onFiltersChosen: filters => Session.lists.documents.where = filters
        }
        Repeater {
            model: root.opened
            delegate: DocumentEditor {
                visible: root.opened.current === document
                anchors.fill: parent
                focus: visible
                onCancelled: document.changed ? root.askToClose(document) : root.opened.close(document.key)
            }
        }
    }
}
