import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// The program's window. It lays its page out in the room that `Theme.appScale` leaves and draws it at that scale, turns
/// everything for languages that are written from the right, and shows forms and messages.
T.ApplicationWindow {
    id: root

    default property alias page: area.data
    readonly property bool complete: above.status === Loader.Ready ///< forms and messages can be shown

    color: Theme.ground
    font { family: Theme.fontFamily; pixelSize: Theme.controlSize }
    LayoutMirroring.enabled: Application.layoutDirection === Qt.RightToLeft
    LayoutMirroring.childrenInherit: true

    FocusScope {
        id: area

        width: root.width / Theme.appScale
        height: root.height / Theme.appScale
        scale: Theme.appScale
        transformOrigin: Item.TopLeft
        focus: true

        MouseArea { // a press on nothing ends typing into a field
            anchors.fill: parent
            onPressed: if (root.activeFocusItem as TextInput || root.activeFocusItem as TextEdit) forceActiveFocus()
        }
    }
    Binding { target: Theme; property: "screenScale"; value: root.Screen.devicePixelRatio }
    Binding { target: Theme; property: "pageCovered"; value: root.activeFocusItem !== null && !area.activeFocus }
    ScanCatcher { window: root }
    Loader { id: above; source: "Above.qml"; asynchronous: true }
    Binding { target: Messages; property: "windowUnfinished"; value: !root.complete }
}
