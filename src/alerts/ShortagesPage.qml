import QtQml
import Talvoro.Session
import Talvoro.Ui

/// What has to be bought, to print and take along.
ListPage {
    id: root

    readonly property var chosen: list.selection.ids

    title: qsTrId("shortages")
    list: Session.lists.shortages
    view.emptyNote: list.canAdd ? qsTrId("shortages need a minimum stock") : "" // nobody else is asked
    actions: [
        ToolButton {
            width: root.actionWidth
            text: qsTrId("Print Preview")
            icon.name: "eye"
            enabled: Session.rights.canPreviewShortages === true && root.chosen.length > 0
            onClicked: Session.lists.shortages.preview(root.chosen)
        },
        ToolButton {
            width: root.actionWidth
            text: qsTrId("Print")
            icon.name: "printer"
            enabled: Session.rights.canPrintShortages === true && root.chosen.length > 0
            onClicked: Session.lists.shortages.print(root.chosen)
        }
    ]

    Binding { target: Session.lists.shortages; property: "visited"; value: root.visible }
}
