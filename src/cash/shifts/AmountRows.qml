pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// The amounts of fund accounts or payment methods below what they are; nothing where there are none.
Column {
    id: root

    property string title
    property var amounts: [] ///< objects with `name` and `value`
    property int places: 1
    property int size: Theme.controlSize

    visible: amounts.length > 0
    width: parent?.width ?? 0

    Label { anchors.left: parent.left; height: 32; verticalAlignment: Text.AlignBottom; text: root.title; font { pixelSize: root.size > Theme.textSize ? Theme.textSize : Theme.hintSize; weight: Font.Bold } color: Theme.soft }
    Repeater {
        model: root.amounts
        delegate: AmountRow {
            required property var modelData

            width: root.width
            places: root.places
            name: modelData.name
            value: modelData.value
            size: root.size
        }
    }
}
