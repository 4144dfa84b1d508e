pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// Short texts, like an item's codes: each a chip, and behind them the one that is being typed. Enter, Tab and leaving the field
/// make a chip of it, Backspace takes the last one away. Bind `tags` and follow `edited`.
FocusScope {
    id: root

    property var tags: []
    property alias label: frame.label
    property alias hint: frame.hint
    property alias error: frame.error
    property alias name: frame.name
    /// Gives suggestions for what is typed: `(text, found) => found(["…"])`, at once or later.
    property var suggest: null
    property alias tail: tail.data ///< buttons at the end
    signal edited(tags: var)
    signal passed() ///< Enter while nothing is typed

    property int _request: 0
    property var _suggestions: []
    property int _marked: -1 ///< the suggestion that the arrow keys are on
    readonly property int lineHeight: 32

    function add(tag: string) {
        input.clear()
        root.forget()
        if (tag !== "" && !root.tags.includes(tag))
            root.edited(root.tags.concat(tag))
    }
    function addTyped() {
        const typed = input.text.split(/[\t\n]/) // several, when cells of a table were pasted
        const tags = root._marked >= 0 ? [root._suggestions[root._marked]] : typed.map(text => text.trim())
        tags.forEach(root.add)
    }
    function enter() {
        if (input.text === "" && root._marked < 0)
            root.passed()
        else
            root.addTyped()
    }
    function remove(place: int) { root.edited(root.tags.filter((tag, index) => index !== place)) }
    function forget() {
        ++root._request // what is still being looked up comes too late
        root._suggestions = []
        root._marked = -1
    }
    function lookUp() {
        root.forget()
        const request = root._request
        if (root.suggest && input.text !== "")
            root.suggest(input.text, found => {
                if (request === root._request)
                    root._suggestions = Array.from(found).filter(tag => !root.tags.includes(tag))
            })
    }

    width: frame.naturalWidth
    implicitWidth: frame.implicitWidth
    implicitHeight: Math.max(Theme.rowHeight, chips.height + 16) + frame.errorHeight

    component Chip: T.AbstractButton {
        id: chip

        property bool removable: false
        signal removed()

        implicitWidth: Math.min(caption.implicitWidth + 20 + (removable ? 24 : 0), chips.width)
        implicitHeight: root.lineHeight
        focusPolicy: Qt.NoFocus
        hoverEnabled: true
        Accessible.name: text

        background: Rectangle {
            radius: Theme.controlRadius
            color: Theme.tint

            HoverFace { control: chip; anchors.fill: parent; radius: parent.radius }
        }
        contentItem: Item {
            Label { id: caption; anchors { left: parent.left; leftMargin: 10; right: parent.right; rightMargin: chip.removable ? 32 : 10; verticalCenter: parent.verticalCenter } text: chip.text; Accessible.ignored: true }
            IconButton {
                visible: chip.removable
                anchors { right: parent.right; rightMargin: 2; verticalCenter: parent.verticalCenter }
                size: 28
                icon { name: "x"; width: 16; color: Theme.soft }
                focusPolicy: Qt.NoFocus
                text: qsTrId("delete")
                onClicked: chip.removed()
            }
        }
    }

    FieldFrame {
        id: frame

        anchors { fill: parent; bottomMargin: errorHeight }
        control: root
        filled: root.tags.length > 0 || input.length > 0 || input.preeditText !== ""
    }
    MouseArea { anchors.fill: frame; cursorShape: Qt.IBeamCursor; onPressed: input.forceActiveFocus(Qt.MouseFocusReason) }
    Flow {
        id: chips

        anchors { left: parent.left; right: tail.left; top: parent.top; margins: 8 }
        spacing: 4

        Repeater {
            model: root.tags

            Chip {
                required property int index
                required property string modelData

                text: modelData
                removable: root.enabled
                onClicked: Messages.copy(modelData)
                onRemoved: root.remove(index)
            }
        }
        T.TextField {
            id: input

            width: Math.min(chips.width, contentWidth + 9) // a tap beside it leaves the cursor where it is
            height: root.lineHeight
            leftPadding: 4
            rightPadding: 4
            focus: true
            font { family: Theme.fontFamily; pixelSize: Theme.textSize }
            color: root.enabled ? Theme.ink : Theme.soft
            selectionColor: Theme.primary
            selectedTextColor: Theme.primaryInk
            selectByMouse: true
            renderType: Theme.textRendering
            verticalAlignment: TextInput.AlignVCenter
            horizontalAlignment: TextInput.AlignLeft
            Accessible.name: frame.name
            Accessible.description: root.tags.join(", ")
            onTextEdited: root.lookUp()
            onActiveFocusChanged: if (!activeFocus) root.addTyped()
            Keys.onReturnPressed: root.enter()
            Keys.onEnterPressed: root.enter()
            Keys.onTabPressed: event => {
                event.accepted = text !== ""
                root.addTyped()
            }
            Keys.onDownPressed: root._marked = Math.min(root._marked + 1, root._suggestions.length - 1)
            Keys.onUpPressed: root._marked = Math.max(root._marked - 1, -1)
            Keys.onEscapePressed: event => {
                event.accepted = root._suggestions.length > 0
                root.forget()
            }
            Keys.onPressed: event => {
                event.accepted = event.key === Qt.Key_Backspace && text === "" && root.tags.length > 0
                if (event.accepted)
                    root.remove(root.tags.length - 1)
            }
        }
    }
    Row { id: tail; anchors { right: parent.right; rightMargin: width > 0 ? 4 : 0; top: parent.top; topMargin: 4 } }
    FieldPopup {
        fieldHeight: frame.height
        width: root.width
        wantedHeight: Math.min(100, suggestions.height + 16)
        focus: false
        closePolicy: T.Popup.NoAutoClose
        visible: root._suggestions.length > 0 && input.activeFocus

        contentItem: ScrollArea {
            contentHeight: suggestions.height + 16

            Flow {
                id: suggestions

                anchors { left: parent.left; right: parent.right; top: parent.top; margins: 8 }
                spacing: 4

                Repeater {
                    model: root._suggestions

                    Chip {
                        required property int index
                        required property string modelData

                        text: modelData
                        down: pressed || index === root._marked
                        onClicked: root.add(modelData)
                    }
                }
            }
        }
    }
}
