import QtQuick
import Talvoro.App
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui

/// The administrator's account. Saving it makes the shop. The only user keeps the role that may do everything.
Column {
    id: root

    required property FirstRunHolder wizard
    readonly property bool saving: editor.saving

    function focusFirst() { fields.focusFirst() }
    function save() {
        if (!editor.saving)
            fields.submit(() => root.wizard.finish(editor))
    }

    width: parent.width
    Keys.onReturnPressed: root.save()
    Keys.onEnterPressed: root.save()

    RecordEditor {
        id: editor

        list: root.wizard.users
        preset: root.wizard.firstUser
        onSaved: Session.openShop()
        onFailed: message => Messages.showErrorToast(message)
    }
    StepHeading { title: qsTrId("administrator account"); text: qsTrId("administrator account body") }
    UserFields { id: fields; x: -12; width: parent.width + 24; firstUser: true; editor: editor }
}
