pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// A few named values side by side, of which one holds. Bind `value` and follow `chosen`. The arrow keys walk and choose.
/// Options of the same value are chosen together.
Row {
    id: root

    property var options: [] ///< objects with `text` and `value`, and perhaps an `icon`
    property var value
    signal chosen(value: var)

    function walk(steps: int) {
        let place = root.options.findIndex(option => option.value === root.value)
        for (let i = 0; i < choices.count; ++i)
            if (choices.itemAt(i).activeFocus)
                place = i
        const next = choices.itemAt(place + steps) as T.RadioButton
        if (next) {
            next.forceActiveFocus(Qt.TabFocusReason)
            next.clicked()
        }
    }

    width: (parent as SectionSlot)?.width ?? implicitWidth
    height: options[0]?.icon ? 72 : Theme.rowHeight
    spacing: -1
    Keys.onLeftPressed: root.walk(LayoutMirroring.enabled ? 1 : -1)
    Keys.onRightPressed: root.walk(LayoutMirroring.enabled ? -1 : 1)

    Repeater {
        id: choices

        model: root.options
        delegate: T.RadioButton {
            id: choice

            required property var modelData

            width: Math.floor((root.width + root.options.length - 1) / root.options.length)
            height: parent.height
            z: checked ? 1 : 0
            text: modelData.text
            autoExclusive: false
            checked: modelData.value === root.value
            focusPolicy: checked || activeFocus ? Qt.StrongFocus : Qt.ClickFocus // Tab stops once
            Accessible.name: text
            onClicked: {
                choice.checked = Qt.binding(() => choice.modelData.value === root.value)
                root.chosen(modelData.value)
            }

            background: ChoiceSegment {
                text: choice.text
                icon: choice.modelData.icon ?? ""
                chosen: choice.checked

                HoverFace { control: choice; anchors.fill: parent; radius: Theme.controlRadius }
                FocusRing { control: choice }
            }
        }
    }
}
