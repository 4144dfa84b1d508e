pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Templates as T
import Talvoro.Settings
import Talvoro.Ui

/// What is to be cleared from the database.
DialogFrame {
    id: root

    required property DatabaseResetHolder reset
    readonly property bool counted: reset.categories.length > 0

    iconName: "broom"
    iconColor: Theme.bad
    title: qsTrId("Reset Database")
    acceptText: qsTrId("Reset selected data")
    acceptIcon: "trash"
    acceptKind: Button.Danger
    acceptEnabled: reset.chosen.length > 0 && understood.checked
    width: Math.max(windowWidth / 2, Math.min(500, windowWidth - 32))
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    onAboutToShow: understood.checked = false
    onAccepted: reset.confirmChoice()

    Item {
        visible: !root.counted
        width: parent.width
        height: 120

        Spinner { visible: root.reset.error === ""; anchors.centerIn: parent; size: 32; color: Theme.primary }
        Problem { anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter } text: root.reset.error }
    }
    Rectangle {
        visible: root.counted
        width: parent.width
        height: notice.height + 24
        radius: Theme.cardRadius
        color: Qt.alpha(Theme.bad, 0.08)

        Icon { id: shield; anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter } name: "shield-check"; color: Theme.bad }
        Label {
            id: notice

            anchors { left: shield.right; right: parent.right; margins: 12; verticalCenter: parent.verticalCenter }
            text: qsTrId("reset_keeps_configuration")
            wrapMode: Text.Wrap
        }
    }
    CheckRow {
        visible: root.counted
        width: parent.width
        text: qsTrId("Full reset (select everything below)")
        font.weight: Font.Bold
        checked: root.reset.allChosen
        onVisibleChanged: if (visible) forceActiveFocus(Qt.TabFocusReason)
        onToggled: root.reset.chooseAll(checked)
    }
    Rule { visible: root.counted; width: parent.width }
    Repeater {
        model: root.reset.categories

        CheckRow {
            required property var modelData

            width: (parent as SectionFlow)?.sectionWidth(false) ?? 0
            text: modelData.label
            note: "•  " + qsTrId("records: %1").arg(modelData.count)
            detail: modelData.description + (modelData.clearsDocuments ? "\n" + qsTrId("Also clears the related documents.") : "")
            icon.name: modelData.icon
            checked: root.reset.chosen.includes(modelData.key)
            onToggled: root.reset.choose(modelData.key, checked)
        }
    }
    lastWord: [
        Rule { anchors { left: parent.left; right: parent.right } },
        CheckRow {
            id: understood

            anchors { left: parent.left; right: parent.right; leftMargin: 12; rightMargin: 12 }
            visible: root.counted
            y: 1
            text: qsTrId("I understand this permanently deletes the selected data. A backup will be created first.")
            textColor: Theme.bad
            font.pixelSize: Theme.controlSize
        }
    ]
}
