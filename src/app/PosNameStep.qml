import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The name that tells this shop from others.
Column {
    id: root

    signal nameEdited(name: string)
    signal finished()

    function focusFirst() { field.forceActiveFocus(Qt.TabFocusReason) }

    width: parent.width

    StepHeading { title: qsTrId("pos_name_description_title"); text: qsTrId("pos_name_description_body") }
    TextField {
        id: field

        width: Math.min(parent.width, 400)
        label: qsTrId("pos name")
        text: Session.settings.posName
        onTextEdited: root.nameEdited(text)
        onAccepted: if (text.trim() !== "") root.finished()
    }
}
