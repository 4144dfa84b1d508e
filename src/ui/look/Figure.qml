import QtQuick
import Talvoro.Ui

/// A number that stands on its decimal point: figures under each other line up, although zeros at the end are left out.
Item {
    id: root

    property real value
    property int places: 3 ///< digits before the point that the column has room for
    property int decimals: 2
    property font font: Qt.font({ family: Theme.fontFamily, pixelSize: Theme.controlSize })
    property color color: Theme.ink
    property bool struck: false

    readonly property string text: Numbers.formatTrimmedDecimal(value, decimals)
    readonly property int point: text.indexOf(".")
    readonly property int pointRoom: Math.round(decimalsRoom.advanceWidth)

    implicitWidth: Math.max(Math.round(placesRoom.advanceWidth), whole.implicitWidth) + pointRoom
    implicitHeight: whole.implicitHeight
    Accessible.role: Accessible.StaticText
    Accessible.name: text

    TextMetrics { id: placesRoom; font: root.font; text: "0".repeat(root.places) }
    TextMetrics { id: decimalsRoom; font: root.font; text: root.decimals > 0 ? "." + "0".repeat(root.decimals) : "" }
    Item { // numbers run left to right in every language; the outer item still mirrors
        anchors.fill: parent
        LayoutMirroring.enabled: false
        LayoutMirroring.childrenInherit: true

        Text {
            id: whole

            anchors { right: parent.right; rightMargin: root.pointRoom }
            text: root.point < 0 ? root.text : root.text.slice(0, root.point)
            color: root.color
            font: root.font
            renderType: Theme.textRendering
        }
        Text {
            id: rest

            anchors.left: whole.right
            text: root.point < 0 ? "" : root.text.slice(root.point)
            color: root.color
            font: root.font
            renderType: Theme.textRendering
        }
        Rectangle { // one stroke through both parts
            visible: root.struck
            x: whole.x - 1
            y: Math.round(parent.height * 0.52)
            width: whole.width + rest.width + 2
            height: 1
            color: root.color
        }
    }
}
