pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Session
import Talvoro.Ui

/// The language of the shop, which the program speaks at once.
Column {
    id: root

    signal chosen(id: string)
    signal finished()

    property GridCell chosenTile: null

    function focusChosen() { root.chosenTile?.forceActiveFocus(Qt.TabFocusReason) }

    width: parent.width
    Component.onCompleted: Session.lists.languages.load()

    StepHeading { title: qsTrId("choose_primary_language"); text: qsTrId("language_selection_description") }
    Flow {
        width: parent.width
        spacing: 16

        Repeater {
            model: Session.lists.languages

            GridCell {
                required property string id
                required property string name
                required property string nativeName

                width: 128
                height: 128
                text: qsTrId(nativeName || name)
                opens: true
                selected: Session.settings.defaultLanguageId === id
                onSelectedChanged: if (selected) root.chosenTile = this
                Component.onCompleted: if (selected && root.visible) root.focusChosen() // they may come after the next step
                onClicked: root.chosen(id)
                onDoubleClicked: {
                    root.chosen(id)
                    root.finished()
                }
            }
        }
    }
}
