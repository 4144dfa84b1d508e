import QtQuick
import Talvoro.Ui

/// Shows the dialogs that `Forms` opens. The window has one.
Item {
    id: root

    Connections {
        target: Forms

        function onRequested(id: int, file: url, properties: var) {
            const component = Qt.createComponent(file)
            const dialog = component.createObject(root, properties) as Popup
            if (!dialog) {
                console.error(component.errorString())
                Forms.answer(id, undefined)
                return
            }
            dialog.answered.connect(answer => Forms.answer(id, answer))
            dialog.closed.connect(() => Forms.answer(id, undefined))
            dialog.closed.connect(dialog.destroy)
            dialog.open()
        }
        function onClosingAll() {
            for (let i = root.resources.length; i-- > 0;)
                (root.resources[i] as Popup)?.close()
        }
    }
}
