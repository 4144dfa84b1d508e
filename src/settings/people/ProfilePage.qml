pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Lists
import Talvoro.Session
import Talvoro.Settings
import Talvoro.Ui

/// The signed-in user's own page: who they are, how the program looks to them, and what they have done.
Page {
    id: root

    readonly property var user: Session.user
    readonly property bool roomy: column.width >= 560

    component PartHeading: Heading { anchors.left: parent?.left; font.pixelSize: Theme.textSize }
    component Choice: Column {
        id: choice

        property string title
        property string icon
        property real share: 0.32 ///< of the row
        default property alias field: slot.data

        width: root.roomy ? Math.floor((column.width - 48) * share) : column.width
        spacing: 8

        Row {
            anchors.left: parent.left
            spacing: 8

            Icon { name: choice.icon; color: Theme.primary }
            Label { text: choice.title; font.weight: Font.Bold; height: 20 }
        }
        Item { id: slot; anchors { left: parent.left; right: parent.right } height: childrenRect.height }
    }
    component Statistic: Rectangle {
        id: statistic

        property string icon
        property color tone
        property string figure
        property string name

        width: Math.floor((column.width - 16 * (flow.columns - 1)) / flow.columns)
        height: 96
        radius: Theme.cardRadius
        color: Theme.sunk
        Accessible.role: Accessible.StaticText
        Accessible.name: name + ": " + figure

        Icon { id: picture; anchors { left: parent.left; leftMargin: 16; verticalCenter: parent.verticalCenter } name: statistic.icon; size: 32; style: "duotone"; color: statistic.tone }
        Column {
            anchors { left: picture.right; leftMargin: 16; right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            spacing: 4

            Label { width: parent.width; text: Translator.isolated(statistic.figure); fontSizeMode: Text.HorizontalFit; minimumPixelSize: Theme.hintSize; font { pixelSize: Theme.figureSize; weight: Font.Bold } color: statistic.tone; Accessible.ignored: true }
            Label { width: parent.width; text: statistic.name; color: Theme.soft; Accessible.ignored: true }
        }
    }

    title: qsTrId("Profile")

    UserFiguresHolder { id: figures }

    ScrollArea {
        anchors.fill: parent
        contentHeight: column.height + 48

        Column {
            id: column

            anchors.horizontalCenter: parent.horizontalCenter
            y: 24
            width: Math.min(parent.width - 48, 980)
            spacing: 24

            Rectangle {
                anchors { left: parent.left; right: parent.right }
                height: 112
                radius: Theme.cardRadius
                color: Theme.spine

                Avatar { id: face; anchors { left: parent.left; leftMargin: 24; verticalCenter: parent.verticalCenter } width: 72; height: 72; name: root.user.username ?? ""; picture: Files.urlOf(root.user.profileImageUri ?? ""); ground: Theme.spine }
                Column {
                    anchors { left: face.right; leftMargin: 16; right: edit.left; rightMargin: 16; verticalCenter: parent.verticalCenter }
                    spacing: 4

                    Label { width: parent.width; text: root.user.username ?? "--"; font { pixelSize: Theme.titleSize; weight: Font.Bold } color: Theme.spineInk }
                    Label { width: parent.width; text: [root.user.firstName, root.user.lastName].filter(name => name).join(" "); color: Theme.spineSoft }
                    Label { width: parent.width; text: qsTrId(root.user.role?.name ?? ""); color: Theme.spineInk }
                }
                IconButton {
                    id: edit

                    anchors { right: parent.right; rightMargin: 24; verticalCenter: parent.verticalCenter }
                    icon { name: "pencil-simple"; color: Theme.spineInk }
                    text: qsTrId("edit account")
                    onClicked: Forms.open(Session.lists.users, root.user.id, null)
                }
            }

            PartHeading { text: qsTrId("Preferences") }
            Flow {
                anchors { left: parent.left; right: parent.right }
                spacing: 24

                Choice {
                    title: qsTrId("language")
                    icon: "translate"
                    share: 0.36 // their names are long

                    ComboField {
                        id: language

                        readonly property RecordList list: Session.lists.languages
                        readonly property var options: list.loaded ? Array.from(list.ids(), id => language.optionFor(list.record(id))) : []
                        readonly property int place: options.findIndex(option => option.value === Translator.locale)

                        function optionFor(record: var): var {
                            return { text: qsTrId(record.nativeName || record.name), value: [record.languageCode, record.countryCode].filter(code => code).join("_") }
                        }

                        width: parent.width
                        Accessible.name: qsTrId("language")
                        model: options
                        textRole: "text"
                        valueRole: "value"
                        currentIndex: place
                        onModelChanged: currentIndex = Qt.binding(() => place) // a new model starts at its first value
                        onActivated: Session.setPreference("locale", currentValue)
                        Component.onCompleted: if (!list.loaded) list.load()
                    }
                }
                Choice {
                    title: qsTrId("direction")
                    icon: "arrows-left-right"

                    ChoiceBar {
                        width: parent.width
                        value: Session.preferences.textDirection ?? ""
                        options: [
                            { text: qsTrId("auto"), value: "", icon: "arrows-left-right" },
                            { text: qsTrId("LTR"), value: "ltr", icon: "text-align-left" },
                            { text: qsTrId("RTL"), value: "rtl", icon: "text-align-right" }
                        ]
                        onChosen: value => Session.setPreference("textDirection", value === "" ? null : value)
                    }
                }
                Choice {
                    title: qsTrId("theme")
                    icon: "sun"

                    ChoiceBar {
                        width: parent.width
                        value: Session.preferences.themeMode
                        options: [
                            { text: qsTrId("light"), value: "light", icon: "sun" },
                            { text: qsTrId("dark"), value: "dark", icon: "moon" },
                            { text: qsTrId("system"), value: "system", icon: "monitor" }
                        ]
                        onChosen: value => Session.setPreference("themeMode", value)
                    }
                }
            }

            PartHeading { text: qsTrId("own figures") }
            Flow {
                anchors { left: parent.left; right: parent.right }
                spacing: 16

                PeriodField {
                    width: root.roomy ? column.width - 16 - clear.width : column.width
                    from: figures.from ?? null
                    to: figures.to ?? null
                    displayFormat: "dd / MM / yyyy - HH:mm"
                    onEdited: (from, to) => {
                        figures.from = from
                        figures.to = to
                    }
                }
                Button {
                    id: clear

                    height: Theme.rowHeight
                    text: qsTrId("clear")
                    enabled: Boolean(figures.from || figures.to)
                    onClicked: {
                        figures.from = null
                        figures.to = null
                    }
                }
            }
            Problem { visible: text !== ""; width: parent.width; text: figures.error }
            Flow {
                id: flow

                readonly property int columns: width < 420 ? 1 : width < 760 ? 2 : 3

                anchors { left: parent.left; right: parent.right }
                visible: figures.error === ""
                opacity: figures.loaded ? 1 : 0
                spacing: 16

                Statistic { name: qsTrId("management.sections.documents"); icon: "files"; tone: Theme.primary; figure: figures.documentsCount }
                Statistic { visible: Session.rights.canShowProfitsReports; name: qsTrId("profit"); icon: "trend-up"; tone: Theme.good; figure: figures.profit.toFixed(2) }
                Statistic { visible: Session.rights.canShowExpensesValue; name: qsTrId("expenses"); icon: "money"; tone: Theme.warn; figure: figures.expenses.toFixed(2) }
            }
        }
    }
}
