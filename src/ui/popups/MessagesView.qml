pragma ComponentBehavior: Bound

import QtQml
import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// Shows what `Messages` has to say and to ask. The window has one.
Item {
    id: root

    readonly property Item overlay: T.Overlay.overlay

    Instantiator {
        model: Messages
        delegate: FlashMessage { overlay: root.overlay }
    }
    Component {
        id: dialogComponent

        MessageDialog {
            Component.onCompleted: open()
            onClosed: destroy()
        }
    }
    Component {
        id: questionComponent

        Question {
            id: question

            required property int questionId

            Component.onCompleted: open()
            onAnswered: reply => Messages.answer(question.questionId, reply.answer, reply.content)
            onClosed: {
                Messages.answer(question.questionId, question.harmless)
                question.destroy()
            }
        }
    }
    Connections {
        target: Messages

        function onMessageDialogRequested(message: string, extra: string) {
            dialogComponent.createObject(root, { message: message, extra: extra })
        }
        function onQuestionAsked(id: int, properties: var) {
            properties.questionId = id
            questionComponent.createObject(root, properties)
        }
    }
}
