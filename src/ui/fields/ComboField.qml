pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T

/// A field that holds one of a few values. Bind `currentIndex` or set `currentValue`, and follow `activated`.
T.ComboBox {
    id: root

    property alias label: frame.label
    property alias error: frame.error
    property alias name: frame.name

    width: frame.naturalWidth
    implicitWidth: frame.implicitWidth
    implicitHeight: frame.implicitHeight + bottomInset
    bottomInset: frame.errorHeight
    hoverEnabled: true
    font { family: Theme.fontFamily; pixelSize: Theme.textSize }
    Accessible.name: frame.name
    Accessible.description: displayText
    Keys.onPressed: event => event.accepted = !popup.visible && event.key < Qt.Key_Escape && event.key !== Qt.Key_Space // a scanner's letters would choose

    background: FieldFrame {
        id: frame

        control: root
        filled: root.displayText !== ""
        tailWidth: 36
    }
    contentItem: Item {
        Label {
            anchors { left: parent.left; leftMargin: 12; right: parent.right; rightMargin: 44 }
            height: Theme.rowHeight
            text: root.displayText
            font: root.font
            color: root.enabled ? Theme.ink : Theme.soft
            Accessible.ignored: true
        }
    }
    indicator: Icon {
        anchors { right: parent.right; rightMargin: 12 }
        y: (Theme.rowHeight - height) / 2
        name: "caret-down"
        color: root.enabled ? Theme.ink : Theme.soft
    }
    delegate: ListRow {
        required property int index
        required property var model

        width: ListView.view.width
        text: root.textAt(index)
        font.family: root.font.family
        selected: root.currentIndex === index
        highlighted: root.highlightedIndex === index
        ruled: false
        focusPolicy: Qt.NoFocus
    }
    popup: FieldPopup {
        width: root.width
        wantedHeight: Math.min(contentItem.implicitHeight, 8 * Theme.rowHeight)
        focus: false

        contentItem: ListView {
            implicitHeight: contentHeight
            model: root.delegateModel
            currentIndex: root.highlightedIndex
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: ScrollBar {}
        }
    }
}
