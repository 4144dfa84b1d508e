import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

/// Says whose a bill is, and what it is called. With a `document` it changes that one. It answers the client.
DialogFrame {
    id: root

    property OpenDocument document: null
    property string info
    property string warning
    property string error ///< why it is needed, so that it can't be saved without
    property var client: document?.client ?? ({})

    component Note: Label { visible: text !== ""; width: parent?.width ?? 0; leftPadding: 24; rightPadding: 24; topPadding: 16; wrapMode: Text.Wrap; font { pixelSize: Theme.textSize; weight: Font.Bold } }

    title: document?.displayTitle ?? ""
    iconName: "user"
    acceptEnabled: error === "" || !!client.id
    onAccepted: {
        if (root.document) {
            root.document.title = name.edited ? name.text : root.document.title
            root.document.client = root.client
        }
        root.answer(root.client)
    }

    Note { text: root.info; color: Theme.primary }
    Note { text: root.warning; color: Theme.warn }
    Note { text: root.error; color: Theme.bad }
    Section {
        visible: root.document !== null
        wide: true
        title: qsTrId("title")

        TextField { id: name; property bool edited: false; onTextEdited: edited = true; Component.onCompleted: text = root.title }
    }
    Section {
        wide: true
        title: root.document?.partyLabel ?? qsTrId("client")

        RecordPicker {
            list: Session.lists.clients
            records: root.client.id ? [root.client] : []
            onPicked: records => {
                root.client = records[0] ?? {}
                if (records.length > 0)
                    root.leadToAccept()
            }
        }
    }
}
