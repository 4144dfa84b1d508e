import QtQuick
import QtQuick.Templates as T

/// Lies over a popup while that fades away: the second of two quick clicks must not do once more what the first has done.
MouseArea {
    id: root

    required property T.Popup popup

    parent: popup.contentItem.parent
    anchors.fill: parent
    z: 1
    visible: false

    Connections {
        target: root.popup

        function onAboutToShow() { root.visible = false }
        function onAboutToHide() { root.visible = true }
    }
}
