import QtQuick
import Talvoro.Ui

/// Shows the dialogs that `Forms` opens. The window has one.
Item {
    id: root

    readonly property var dialogs: [] ///< the open ones, the uppermost last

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
            const dialogs = root.dialogs // at the end of the program, the last one closes without this view
            dialog.closed.connect(() => dialogs.splice(dialogs.indexOf(dialog), 1))
            dialog.closed.connect(dialog.destroy)
            dialogs.push(dialog)
            dialog.open()
        }
        function onClosingAll() {
            for (let i = root.dialogs.length; i-- > 0;)
                root.dialogs[i].close()
        }
    }
}
