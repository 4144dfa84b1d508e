pragma ComponentBehavior: Bound

import QtQuick

/// A button with a word on it, and an icon when `icon.name` is set.
ButtonBase {
    id: root

    enum Kind {
        Plain, ///< outlined
        Main,   ///< the one that a page or a dialog is there for
        Chosen, ///< switched on
        Quiet,  ///< bare, for toolbars
        Danger
    }
    property int kind: Button.Plain
    property bool iconLast: false
    /// While a flow that the button started is running: it turns and can't be pressed.
    property bool busy: false
    property color textColor: kind === Button.Main ? "white" : solid ? Theme.primaryInk : Theme.ink

    property color edgeColor: Theme.edge ///< of a plain one

    readonly property bool solid: kind === Button.Main || kind === Button.Chosen || kind === Button.Danger
    readonly property color currentColor: enabled || busy ? textColor : Theme.soft

    font.weight: solid ? Font.Bold : Font.Normal
    implicitHeight: Theme.controlHeight
    implicitWidth: Math.max(88, row.implicitWidth + 32)

    Binding { root.enabled: false; when: root.busy }

    background: Rectangle {
        radius: Theme.controlRadius
        color: {
            if (root.kind === Button.Quiet)
                return "transparent"
            if (!root.enabled && !root.busy)
                return Theme.sunk
            return root.kind === Button.Main ? Theme.pay : root.kind === Button.Chosen ? Theme.primary : root.kind === Button.Danger ? Theme.bad : Theme.sheet
        }
        border { width: root.kind === Button.Plain && (root.enabled || root.busy) ? 1 : 0; color: root.edgeColor }

        HoverFace { control: root; anchors.fill: parent; radius: parent.radius; color: root.solid ? "black" : Theme.primary }
        FocusRing { control: root }
    }
    contentItem: Item {
        Row {
            id: row

            anchors.centerIn: parent
            spacing: 8
            layoutDirection: root.iconLast ? Qt.RightToLeft : Qt.LeftToRight

            Repeater { model: root.busy ? 1 : 0; Spinner { color: root.currentColor; anchors.verticalCenter: parent?.verticalCenter } }
            Icon { visible: root.icon.name !== "" && !root.busy; name: root.icon.name; color: root.currentColor; anchors.verticalCenter: parent.verticalCenter }
            Label {
                width: Math.min(implicitWidth, root.width - 16 - (root.icon.name !== "" || root.busy ? 28 : 0))
                text: root.text
                font: root.font
                color: root.currentColor
                anchors.verticalCenter: parent.verticalCenter
                Accessible.ignored: true
            }
        }
    }
}
