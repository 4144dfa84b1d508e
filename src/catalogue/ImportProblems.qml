pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// What an import has left out, with the reasons.
ListView {
    id: root

    property var problems: [] ///< objects with the `item` and the `reason`

    implicitHeight: Math.min(240, contentHeight)
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    activeFocusOnTab: contentHeight > height
    Accessible.role: Accessible.List
    Keys.forwardTo: ScrollKeys { view: root }
    model: problems
    delegate: Column {
        id: problem

        required property var modelData

        width: root.width
        topPadding: 6
        bottomPadding: 6
        Accessible.role: Accessible.ListItem
        Accessible.name: modelData.item

        Label { width: parent.width; text: problem.modelData.item; font.weight: Font.Bold }
        Label { width: parent.width; wrapMode: Text.Wrap; text: problem.modelData.reason; color: Theme.soft }
    }
    T.ScrollBar.vertical: ScrollBar {}
}
