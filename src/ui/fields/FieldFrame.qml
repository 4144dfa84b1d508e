import QtQuick

/// What all fields look like: an outline, the label, which moves into the outline once there is text or focus, and the
/// error below. It is a field's background; the field leaves `errorHeight` as its bottom inset.
Item {
    id: root

    required property Item control
    property string label
    property string hint       ///< shown in the focused field while it is empty
    property string error
    property bool filled: false
    property bool severalLines: false
    property bool outlined: true
    property real tailWidth: 0 ///< room that buttons take at the end

    readonly property SectionSlot section: control.parent as SectionSlot
    readonly property bool titled: section !== null && section.titleShown ///< the title above says the label already
    readonly property string caption: label !== "" || titled ? label : section?.title ?? ""
    readonly property string name: caption !== "" ? caption : titled ? section.title : hint
    readonly property real naturalWidth: section ? section.width : implicitWidth
    readonly property bool lifted: outlined && caption !== "" && !titled && (filled || control.activeFocus)
    readonly property int errorHeight: errorLabel.visible ? errorLabel.height : 0
    readonly property color stateColor: error !== "" ? Theme.bad : control.activeFocus ? Theme.primary : Theme.soft

    implicitWidth: 240
    implicitHeight: Theme.rowHeight

    Rectangle {
        id: outline

        visible: root.outlined
        anchors.fill: parent
        radius: Theme.controlRadius
        color: root.control.enabled ? Theme.sheet : Theme.sunk
        border {
            width: root.control.activeFocus || root.error !== "" ? 2 : 1
            color: root.error !== "" || root.control.activeFocus ? root.stateColor : root.control.enabled ? Theme.edge : Theme.rule
        }
    }
    Rectangle { // a gap in the outline behind the label
        visible: root.lifted
        anchors { left: parent.left; leftMargin: 8 }
        y: -1 // where the screen is scaled, the outline lies between two of its rows
        width: liftedLabel.width + 8
        height: outline.border.width + 2
        color: Theme.sheet
    }
    Label {
        id: liftedLabel

        visible: root.lifted
        anchors { left: parent.left; leftMargin: 12 }
        y: -7
        width: Math.min(implicitWidth, root.width - 24)
        text: root.caption
        font.pixelSize: Theme.hintSize
        color: root.stateColor
        Accessible.ignored: true
    }
    Label {
        visible: !root.filled
        anchors { left: parent.left; leftMargin: root.control.activeFocus ? 15 : 12 } // behind the cursor
        width: root.width - 27 - root.tailWidth
        height: root.severalLines ? Theme.rowHeight : root.height
        text: (root.lifted || root.caption === "") && root.hint !== "" ? root.hint : root.lifted ? "" : root.caption
        font.pixelSize: Theme.textSize
        color: Theme.soft
        Accessible.ignored: true
    }
    Label {
        id: errorLabel

        visible: root.error !== ""
        anchors { top: parent.bottom; left: parent.left; right: parent.right }
        topPadding: 6
        text: root.error
        wrapMode: Text.Wrap
        color: Theme.bad
        Accessible.role: Accessible.AlertMessage
    }
}
