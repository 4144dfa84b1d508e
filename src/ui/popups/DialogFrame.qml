import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A form above the page: title, sections, and at the end the buttons. An eighth of the window stays free on every side, and
/// more where the form is `fitted` to what it holds.
///
/// `accepted` asks to save and leaves the dialog open, because only a form that is saved may close. Enter does the same.
Popup {
    id: root

    property string title
    property string iconName ///< before the title
    property color iconColor: Theme.primary
    property string acceptText: qsTrId("save")
    property string acceptIcon: "check"
    property int acceptKind: Button.Pay
    property string cancelText: qsTrId("cancel")
    property bool acceptEnabled: true
    property bool busy: false ///< while it saves
    property bool unsaved: false ///< Escape asks before it throws away what was typed
    property bool fitted: false
    property alias editor: area.editor
    default property alias sections: area.sections
    property alias lastWord: lastWord.data ///< below the sections, in view however far they are scrolled
    property alias buttons: extraButtons.data ///< more of them, at the start of the foot
    signal accepted()

    function accept() {
        if (root.acceptEnabled && !root.busy)
            root.accepted()
    }

    parent: T.Overlay.overlay
    anchors.centerIn: parent
    width: 2 * Math.round(windowWidth * 3 / 8) // even, else it is centred between the pixels and loses lines
    height: 2 * Math.round(Math.min(windowHeight * 3 / 4, fitted ? frame.implicitHeight : Infinity) / 2)
    margins: -1
    modal: true
    closePolicy: busy || unsaved ? T.Popup.NoAutoClose : T.Popup.CloseOnEscape

    Behavior on width { NumberAnimation { duration: Theme.quick } }
    Behavior on height { NumberAnimation { duration: Theme.quick } }

    onOpened: {
        if (frame.Window.activeFocusItem === frame) // no field has asked for it
            area.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
    }

    contentItem: FocusScope {
        id: frame

        implicitHeight: heading.height + area.contentHeight + lastWord.height + foot.height + 2
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.title
        Keys.onReturnPressed: root.accept()
        Keys.onEnterPressed: root.accept()
        Keys.onEscapePressed: event => {
            event.accepted = root.unsaved && !root.busy
            if (event.accepted)
                Messages.ask(qsTrId("close without saving ?"), "warning", () => root.close())
        }

        Icon { id: mark; visible: name !== ""; anchors { left: parent.left; leftMargin: 24; verticalCenter: heading.verticalCenter } size: 24; name: root.iconName; color: root.iconColor }
        Label {
            id: heading

            anchors { left: parent.left; leftMargin: mark.visible ? 60 : 24; right: parent.right; rightMargin: 24; top: parent.top }
            height: 64
            text: root.title
            font { pixelSize: Theme.titleSize; weight: Font.Bold }
            Accessible.role: Accessible.Heading
        }
        Rule { id: upperRule; anchors { top: heading.bottom; left: parent.left; right: parent.right } }
        FormArea { id: area; anchors { top: upperRule.bottom; bottom: lastWord.top; left: parent.left; right: parent.right } }
        Item { id: lastWord; anchors { bottom: lowerRule.top; left: parent.left; right: parent.right } height: childrenRect.height }
        Rule { id: lowerRule; anchors { bottom: foot.top; left: parent.left; right: parent.right } }
        Item {
            id: foot

            anchors { bottom: parent.bottom; left: parent.left; right: parent.right }
            height: 72

            Row { id: extraButtons; anchors { left: parent.left; leftMargin: 24; verticalCenter: parent.verticalCenter } spacing: 12 }
            Row {
                anchors { right: parent.right; rightMargin: 24; verticalCenter: parent.verticalCenter }
                spacing: 12

                Button { text: root.cancelText; enabled: !root.busy; implicitHeight: Theme.rowHeight; width: Math.max(120, implicitWidth); onClicked: root.close() }
                Button {
                    text: root.acceptText
                    kind: root.acceptKind
                    icon.name: root.acceptIcon
                    enabled: root.acceptEnabled
                    busy: root.busy
                    implicitHeight: Theme.rowHeight
                    width: Math.max(144, implicitWidth)
                    onClicked: root.accept()
                }
            }
        }
    }
}
