import QtQuick

/// The head of every list: search, "select all", and how the list is shown.
Item {
    id: root

    property alias searchText: search.text
    property alias searchFocus: search.focus
    property bool selectAllOffered: false
    /// Some of "grid", "group", "list", "table", "tree".
    property list<string> viewTypes
    property string viewType
    property bool filtersOffered: false
    property bool filtered: false ///< something is left out, which shows on the button
    property bool preferencesOffered: false
    default property alias lead: lead.data
    property alias tail: tail.data
    signal selectAllClicked()
    signal viewTypeChosen(viewType: string)
    signal filtersClicked()
    signal preferencesClicked()

    readonly property color filterColor: filtered ? Theme.primary : Theme.ink
    readonly property var knownViewTypes: [
        { value: "grid", text: qsTrId("grid view"), icon: "squares-four" },
        { value: "group", text: qsTrId("group view"), icon: "folders" },
        { value: "list", text: qsTrId("list view"), icon: "rows" },
        { value: "table", text: qsTrId("table view"), icon: "table" },
        { value: "tree", text: qsTrId("tree view"), icon: "tree-structure" }
    ]
    readonly property var offeredViewTypes: knownViewTypes.filter(type => viewTypes.includes(type.value))

    function selectSearch() { search.offerAnew() }
    function focusSearch() { search.forceActiveFocus(Qt.ShortcutFocusReason) }

    implicitHeight: Theme.toolbarHeight

    Row { id: lead; anchors { left: parent.left; leftMargin: 8; verticalCenter: parent.verticalCenter } }
    Icon {
        id: lens

        anchors { left: lead.right; leftMargin: 12; verticalCenter: parent.verticalCenter }
        name: "magnifying-glass"
        color: search.activeFocus ? Theme.primary : Theme.soft
    }
    TextField {
        id: search

        anchors { left: lens.right; right: actions.left; top: parent.top; bottom: parent.bottom }
        outlined: false
        clearable: true
        label: qsTrId("search")
    }
    Row {
        id: actions

        anchors { right: parent.right; rightMargin: 8; verticalCenter: parent.verticalCenter }

        Button {
            visible: root.selectAllOffered && root.width > 600
            kind: Button.Quiet
            implicitHeight: Theme.rowHeight
            icon.name: "list-checks"
            text: qsTrId("select all")
            onClicked: root.selectAllClicked()
        }
        IconButton {
            visible: root.selectAllOffered && root.width <= 600
            size: Theme.rowHeight
            icon.name: "list-checks"
            text: qsTrId("select all")
            onClicked: root.selectAllClicked()
        }
        IconButton { // without view types to choose from, the filters need no menu
            visible: root.viewTypes.length === 0 && root.filtersOffered
            size: Theme.rowHeight
            icon { name: "funnel-simple"; color: root.filterColor }
            text: qsTrId("search filters")
            onClicked: root.filtersClicked()
        }
        IconButton {
            id: options

            visible: root.viewTypes.length > 1 || (root.viewTypes.length === 1 && root.filtersOffered)
            size: Theme.rowHeight
            icon { name: "funnel-simple"; color: root.filterColor }
            text: qsTrId("View Options")
            onClicked: menu.openAt(options)
        }
        Row { id: tail; anchors.verticalCenter: parent.verticalCenter }
    }
    Rule { anchors { left: parent.left; right: parent.right; bottom: parent.bottom } }
    Rectangle { visible: search.activeFocus; anchors { left: lens.left; right: search.right; bottom: parent.bottom } height: 2; color: Theme.primary }

    Menu {
        id: menu

        entries: {
            const entries = root.offeredViewTypes.map(type => ({
                text: type.text, icon: type.icon, checked: type.value === root.viewType, choose: () => root.viewTypeChosen(type.value)
            }))
            if (root.filtersOffered)
                entries.push({ text: qsTrId("search filters"), icon: "funnel-simple", choose: () => root.filtersClicked() })
            if (root.preferencesOffered)
                entries.push({ text: qsTrId("View Preferences"), icon: "sliders-horizontal", choose: () => root.preferencesClicked() })
            return entries
        }
    }
}
