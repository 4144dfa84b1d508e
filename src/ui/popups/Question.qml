pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// One sentence and up to four answers, side by side where they have room. What the user can fill in besides, like a check box
/// or a note, stands between them.
Dialog {
    id: root

    property string text
    property string title
    property string detail ///< below the sentence
    property string iconName: "question"
    property var answers: [] ///< objects with `text`, `icon` and `colour`, a name of the `Theme`
    property int harmless: 0 ///< closing means this answer
    property int entered: 0  ///< Enter means this one
    property url content
    property var contentProperties: ({})

    /// What a control says, by whatever it calls that.
    function valueOf(control: var): var { return control?.value ?? control?.checked ?? control?.text }
    function makeContent() {
        if (String(root.content) === "")
            return
        const component = Qt.createComponent(root.content)
        const control = component.createObject(more, root.contentProperties) as Item
        if (!control) {
            console.error(component.errorString())
            return
        }
        control.y = 20
        control.width = Qt.binding(() => more.width)
    }
    function choose(place: int) { root.answer({ answer: place, content: root.valueOf(more.item) }) }

    width: Math.min(440, windowWidth - 32)
    closePolicy: T.Popup.CloseOnEscape
    first: more.item?.focus ? more.item : choices.count > entered ? choices.itemAt(entered) : null
    onAboutToShow: root.makeContent()

    contentItem: FocusScope {
        implicitHeight: 28 + mark.height + 14 + heading.height + place.height + extra.height + more.height + 32 + buttons.height + 20
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.text
        Keys.onReturnPressed: root.choose(root.entered) // from a field to fill in
        Keys.onEnterPressed: root.choose(root.entered)

        Icon { id: mark; anchors { top: parent.top; topMargin: 28; horizontalCenter: parent.horizontalCenter } name: root.iconName; style: "duotone"; size: 40; color: root.iconName === "trash" ? Theme.bad : Theme.primary }
        Label {
            id: heading

            anchors { top: mark.bottom; topMargin: 14; left: parent.left; right: parent.right; leftMargin: 24; rightMargin: 24 }
            height: text === "" ? 0 : implicitHeight
            horizontalAlignment: Text.AlignHCenter
            bottomPadding: 8
            text: root.title
            color: Theme.soft
        }
        ScrollArea { // the text may name many records
            id: place

            anchors { top: heading.bottom; left: parent.left; right: parent.right; leftMargin: 24; rightMargin: 24 }
            height: Math.min(sentence.implicitHeight, root.windowHeight / 2)
            contentHeight: sentence.implicitHeight
            name: root.text

            Label {
                id: sentence

                width: place.width
                topPadding: 4 // Arabic letters reach out of their lines, and the area cuts
                bottomPadding: 6
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
                text: root.text
                font { pixelSize: Theme.titleSize; weight: Font.Bold }
            }
        }
        Label {
            id: extra

            anchors { top: place.bottom; left: parent.left; right: parent.right; leftMargin: 24; rightMargin: 24 }
            height: text === "" ? 0 : implicitHeight
            horizontalAlignment: Text.AlignHCenter
            topPadding: 12
            wrapMode: Text.Wrap
            text: root.detail
            color: Theme.soft
        }
        Item {
            id: more

            readonly property Item item: children[0] ?? null

            anchors { top: extra.bottom; left: parent.left; right: parent.right; leftMargin: 20; rightMargin: 20 }
            height: item ? item.height + 20 : 0
        }
        Grid {
            id: buttons

            readonly property real widest: {
                let width = 0
                for (let i = 0; i < choices.count; ++i)
                    width = Math.max(width, choices.itemAt(i)?.implicitWidth ?? 0)
                return width
            }

            anchors { bottom: parent.bottom; left: parent.left; right: parent.right; margins: 20 }
            columns: (widest + spacing) * choices.count - spacing <= width ? choices.count : 1
            spacing: 12

            Repeater {
                id: choices

                model: root.answers
                delegate: Button {
                    required property var modelData
                    required property int index

                    width: (buttons.width + buttons.spacing) / buttons.columns - buttons.spacing
                    implicitHeight: 52
                    font { pixelSize: Theme.textSize; weight: Font.Bold }
                    text: modelData.text
                    icon.name: modelData.icon
                    textColor: Theme[modelData.colour] ?? Theme.ink
                    onClicked: root.choose(index)
                }
            }
        }
    }
}
