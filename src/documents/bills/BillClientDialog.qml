import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Says whose a bill is, and what it is called. With a `document` it changes that one. It answers the client. Where one is needed,
/// the list of them is open at once.
DialogFrame {
    id: root

    property OpenDocument document: null
    property string info
    property string warning
    property string reason ///< why he is needed, so that it can't be saved without
    property var client: document?.client ?? ({})

    component Note: Label { visible: text !== ""; width: parent?.width ?? 0; leftPadding: 12; rightPadding: 12; topPadding: 16; wrapMode: Text.Wrap; font { pixelSize: Theme.textSize; weight: Font.Bold } }

    title: document?.displayTitle ?? ""
    iconName: "user"
    acceptEnabled: reason === "" || !!client.id
    onOpened: if (root.reason !== "") picker.clicked()
    onAccepted: {
        if (root.document) {
            root.document.title = name.text
            root.document.client = root.client
        }
        root.answer(root.client)
    }

    Note { text: root.info; color: Theme.primary }
    Note { text: root.warning; color: Theme.warn }
    Note { text: root.reason; color: Theme.ink }
    Section {
        visible: root.document !== null
        wide: true
        title: qsTrId("title")

        TextField { id: name; hint: root.title; Component.onCompleted: text = root.document?.title ?? "" }
    }
    Section {
        wide: true
        title: root.document?.partyLabel ?? qsTrId("client")

        RecordPicker {
            id: picker

            list: Session.lists.clients
            needed: true
            records: root.client.id ? [root.client] : []
            onPicked: records => {
                root.client = records[0] ?? {}
                if (records.length > 0)
                    root.leadToAccept()
            }
        }
    }
}
