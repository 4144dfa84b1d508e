import QtQuick
import Talvoro.Ui

/// Shows the forms that `Forms` opens. The window has one.
Item {
    id: root

    Connections {
        target: Forms

        function onRequested(form: url, properties: var, onSaved: var) {
            const component = Qt.createComponent(form)
            const dialog = component.createObject(root, properties) as DialogFrame
            if (!dialog) {
                console.error(component.errorString())
                return
            }
            if (onSaved)
                (dialog as RecordForm).saved.connect(onSaved)
            dialog.closed.connect(dialog.destroy)
            dialog.open()
        }
        function onClosingAll() {
            for (let i = root.resources.length; i-- > 0;)
                (root.resources[i] as DialogFrame)?.close()
        }
    }
}
