import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// A form above the page: title, sections or `FormTab`s, and at the end the buttons. It is as large as these need; an eighth of the
/// window stays free on every side, less in a small one.
///
/// `accepted` asks to save and leaves the dialog open, because only a form that is saved may close. Enter does the same.
Dialog {
    id: root

    property string title
    property string iconName ///< before the title
    property color iconColor: Theme.primary
    property string acceptText: qsTrId("save")
    property string acceptIcon: "check"
    property int acceptKind: Button.Main
    property string cancelText: qsTrId("cancel")
    property bool acceptEnabled: true
    property bool acceptOffered: true ///< else it can only be closed
    property bool busy: false ///< while it saves
    property bool unsaved: false ///< Escape asks before it throws away what was typed
    property bool large: false ///< takes all the room, for what grows with it, like a list
    property alias editor: area.editor
    default property alias sections: area.sections
    property alias lastWord: lastWord.data ///< below the sections, in view however far they are scrolled
    property alias buttons: extraButtons.data ///< more of them, at the start of the foot
    property alias currentTab: tabs.current
    readonly property bool tabbed: tabs.count > 0
    readonly property real roomWidth: Math.max(windowWidth * 3 / 4, Math.min(windowWidth - 32, 1040))
    readonly property real roomHeight: Math.max(windowHeight * 3 / 4, Math.min(windowHeight - 32, 720))
    property real _stacked: 0 ///< height of the sections under each other
    readonly property bool _paired: _stacked + frame.headAndFoot > roomHeight
    signal accepted()

    function takeTabs() {
        for (const section of Array.from(area.flow.children)) {
            const tab = section as FormTab
            if (!tab)
                continue
            tab.parent = tabs.area
            tab.sectionWidth = Infinity
            tab.editor = Qt.binding(() => root.editor)
        }
        tabs.showCurrent()
    }
    /// Finds out whether the sections have room in one column. Only once: what the user does must not throw them about.
    function measure() {
        root._stacked = 0
        const flows = root.tabbed ? Array.from(tabs.area.children).map(tab => (tab as FormTab).flow) : [area.flow]
        root._stacked = Math.max(...flows.map(flow => flow.settledHeight())) + 24 + (root.tabbed ? Theme.toolbarHeight + 1 : 0)
    }
    /// When all is said: Enter accepts, whatever the field that had the focus would make of it.
    function leadToAccept() { acceptButton.forceActiveFocus(Qt.TabFocusReason) }
    function accept() {
        if (root.acceptEnabled && root.acceptOffered && !root.busy)
            root.accepted()
    }

    start: tabs.page ?? area
    width: 2 * Math.round(Math.min(roomWidth, large ? Infinity : _paired ? 1168 : 608) / 2) // even, else it is centred between the pixels and loses lines
    height: 2 * Math.ceil(Math.min(roomHeight, large ? Infinity : frame.implicitHeight) / 2)
    margins: -1
    closePolicy: busy || unsaved ? T.Popup.NoAutoClose : T.Popup.CloseOnEscape

    Behavior on width { enabled: root.opened; NumberAnimation { duration: Theme.quick } }
    Behavior on height { enabled: root.opened; NumberAnimation { duration: Theme.quick } }

    Component.onCompleted: root.takeTabs()
    onAboutToShow: root.measure()
    onUnsavedChanged: Forms.setUnsaved(root, root.unsaved)

    contentItem: FocusScope {
        id: frame

        readonly property real headAndFoot: heading.height + lastWord.height + foot.height + 2

        implicitHeight: headAndFoot + (root.tabbed ? tabs.implicitHeight : area.contentHeight)
        focus: true
        Accessible.role: Accessible.Dialog
        Accessible.name: root.title
        Keys.onReturnPressed: root.accept()
        Keys.onEnterPressed: root.accept()
        Keys.onEscapePressed: event => {
            event.accepted = root.unsaved && !root.busy
            if (event.accepted)
                Forms.leave(() => root.close())
        }

        Icon { id: mark; visible: name !== ""; anchors { left: parent.left; leftMargin: 24; verticalCenter: heading.verticalCenter } size: 24; name: root.iconName; color: root.iconColor }
        Heading {
            id: heading

            anchors { left: parent.left; leftMargin: mark.visible ? 60 : 24; right: parent.right; rightMargin: 24; top: parent.top }
            height: 64
            text: root.title
            wrapMode: Text.Wrap
            maximumLineCount: 2
        }
        Rule { id: upperRule; anchors { top: heading.bottom; left: parent.left; right: parent.right } }
        FormArea { id: area; visible: !root.tabbed; anchors { top: upperRule.bottom; bottom: lastWord.top; left: parent.left; right: parent.right } sectionWidth: Infinity }
        Tabs { id: tabs; visible: root.tabbed; anchors.fill: area }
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
                    id: acceptButton

                    visible: root.acceptOffered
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
