pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// One sentence and two equal buttons, or one when there is no `noText`. It always answers, once: closing it means no.
Popup {
    id: root

    property string text
    property string title
    property string detail ///< below the sentence
    property string iconName: "question"
    property string yesText: qsTrId("yes")
    property string noText: qsTrId("no")
    property bool _answered: false
    signal answered(yes: bool)

    function answer(yes: bool) {
        if (root._answered)
            return
        root._answered = true
        root.close()
        root.answered(yes)
    }

    parent: T.Overlay.overlay
    anchors.centerIn: parent
    width: Math.min(440, windowWidth - 32)
    modal: true
    closePolicy: T.Popup.CloseOnEscape
    onAboutToShow: root._answered = false
    first: yesButton
    onClosed: root.answer(false)

    contentItem: FocusScope {
        implicitHeight: 28 + mark.height + 14 + heading.height + place.height + extra.height + 32 + 52 + 20
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.text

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

            Label {
                id: sentence

                width: place.width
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
        Row {
            id: choices

            anchors { bottom: parent.bottom; left: parent.left; right: parent.right; margins: 20 }
            spacing: 12

            component Choice: Button {
                width: root.noText === "" ? choices.width : (choices.width - choices.spacing) / 2
                implicitHeight: 52
                font { pixelSize: Theme.textSize; weight: Font.Bold }
            }
            Choice { id: yesButton; text: root.yesText; icon.name: "check"; textColor: Theme.good; onClicked: root.answer(true) }
            Choice { visible: text !== ""; text: root.noText; icon.name: "x"; textColor: Theme.bad; onClicked: root.answer(false) }
        }
    }
}
