import QtQuick
import Talvoro.Ui

/// A card that shows its content once its figure has come, and until then that it is on its way, or why it doesn't come.
Card {
    id: root

    property var figure ///< of a `DashboardHolder`
    property bool empty: figure.value?.length === 0
    property string emptyText
    default property alias content: slot.data

    readonly property bool ready: figure.value !== undefined && !empty

    Column {
        width: parent.width

        Item { id: slot; visible: root.ready; width: parent.width; height: childrenRect.y + childrenRect.height }
        Item {
            visible: !root.ready
            width: parent.width
            height: 120

            Spinner { visible: root.figure.value === undefined && !root.figure.error; anchors.centerIn: parent; size: 32; color: Theme.primary }
            Label { visible: root.figure.value !== undefined; anchors.centerIn: parent; text: root.emptyText; color: Theme.soft }
            ProblemText { visible: !!root.figure.error; anchors.centerIn: parent; width: Math.min(implicitWidth, parent.width - 32); text: root.figure.error ?? "" }
        }
    }
}
