import QtQuick
import QtQuick.Templates as T

/// Several lines to type in. It grows with its text up to `maximumLines`, then scrolls.
FocusScope {
    id: root

    property alias label: frame.label
    property alias hint: frame.hint
    property alias error: frame.error
    property alias name: frame.name
    property alias text: area.text
    property int minimumLines: 3
    property int maximumLines: minimumLines
    signal textEdited()

    readonly property real lineHeight: metrics.height

    width: frame.naturalWidth
    implicitWidth: frame.implicitWidth
    implicitHeight: Math.min(Math.max(area.contentHeight, minimumLines * lineHeight), maximumLines * lineHeight) + 2 * view.anchors.topMargin + frame.errorHeight

    FontMetrics { id: metrics; font: area.font }
    FieldFrame {
        id: frame

        anchors { fill: parent; bottomMargin: errorHeight }
        control: root
        filled: area.length > 0 || area.preeditText !== ""
        severalLines: true
    }
    ScrollArea {
        id: view

        anchors { fill: frame; topMargin: 14; bottomMargin: 14; leftMargin: 2; rightMargin: 2 }
        contentHeight: area.height

        T.TextArea {
            id: area

            width: view.width
            height: Math.max(implicitHeight, view.height)
            implicitHeight: contentHeight
            leftPadding: 10
            rightPadding: 10
            focus: true
            font { family: Theme.fontFamily; pixelSize: Theme.textSize }
            color: enabled ? Theme.ink : Theme.soft
            selectionColor: Theme.primary
            selectedTextColor: Theme.primaryInk
            selectByMouse: true
            renderType: Theme.textRendering
            wrapMode: TextEdit.Wrap
            textFormat: TextEdit.PlainText
            horizontalAlignment: TextEdit.AlignLeft
            Accessible.name: frame.name
            Accessible.description: frame.error
            Accessible.multiLine: true
            // Tab goes on to the next field, as everywhere in a form.
            Keys.onTabPressed: area.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
            Keys.onBacktabPressed: area.nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)

            onTextChanged: if (area.activeFocus) root.textEdited()
            onCursorRectangleChanged: if (area.activeFocus) view.show(area, area.cursorRectangle)
        }
    }
}
