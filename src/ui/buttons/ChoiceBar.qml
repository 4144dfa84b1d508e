pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// A few named values side by side, of which one holds. Bind `value` and follow `chosen`. The arrow keys walk and choose.
/// Of several with the same value, the one that was pressed is marked.
Row {
    id: root

    property var options: [] ///< objects with `text` and `value`, and perhaps an `icon`
    property var value
    signal chosen(value: var)

    property int _pressed: -1
    readonly property int _place: options[_pressed] && options[_pressed].value === value ? _pressed : options.findIndex(option => option.value === root.value)

    function walk(steps: int) {
        let place = root._place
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
            required property int index

            width: Math.floor((root.width + root.options.length - 1) / root.options.length)
            height: parent.height
            z: checked ? 1 : 0
            text: modelData.text
            autoExclusive: false
            checked: index === root._place
            focusPolicy: checked || activeFocus ? Qt.StrongFocus : Qt.ClickFocus // Tab stops once
            Accessible.name: text
            onClicked: {
                root._pressed = choice.index
                choice.checked = Qt.binding(() => choice.index === root._place)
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
