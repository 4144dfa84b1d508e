pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.App
import Talvoro.Session
import Talvoro.Ui

/// Leads through the making of a shop: its language, its name, its administrator. Going back keeps what was typed.
Cover {
    id: root

    enum Step { Language, Name, Administrator }
    property int step: FirstRunPage.Language
    property int reached: FirstRunPage.Language ///< pages are made when they are first needed

    function goTo(step: int) {
        root.reached = Math.max(root.reached, step)
        root.step = step
    }

    Keys.onEscapePressed: if (back.visible && back.enabled) back.clicked()
    contentWidth: holder.ready ? [560, 400, 1040][step] : 400

    FirstRunHolder { id: holder; Component.onCompleted: initialize() }

    Label { visible: !holder.ready && holder.error === ""; width: parent.width; horizontalAlignment: Text.AlignHCenter; text: qsTrId("Initializing Database ..."); font.pixelSize: Theme.textSize; bottomPadding: 24 }
    Spinner { visible: !holder.ready && holder.error === ""; anchors.horizontalCenter: parent.horizontalCenter; size: 64; color: Theme.primary }
    Problem { visible: holder.error !== ""; width: parent.width; text: holder.error }

    ComponentLoader {
        visible: root.step === FirstRunPage.Language
        width: parent.width
        component: holder.ready ? languageStep : null
        onVisibleChanged: if (visible) (item as LanguageStep).focusChosen()
    }
    ComponentLoader {
        visible: root.step === FirstRunPage.Name
        width: parent.width
        component: root.reached >= FirstRunPage.Name ? nameStep : null
        onVisibleChanged: if (visible) (item as PosNameStep).focusFirst()
    }
    ComponentLoader {
        id: administrator

        visible: root.step === FirstRunPage.Administrator
        width: parent.width
        component: root.reached >= FirstRunPage.Administrator ? administratorStep : null
        onVisibleChanged: if (visible) (item as FirstUserStep).focusFirst()
    }
    Component {
        id: languageStep

        LanguageStep {
            onChosen: id => holder.chooseLanguage(id)
            onFinished: root.goTo(FirstRunPage.Name)
        }
    }
    Component {
        id: nameStep

        PosNameStep {
            onNameEdited: name => holder.choosePosName(name)
            onFinished: root.goTo(FirstRunPage.Administrator)
        }
    }
    Component { id: administratorStep; FirstUserStep { wizard: holder } }

    buttons: [
        Button {
            id: back

            readonly property bool leaves: root.step === FirstRunPage.Language

            visible: !leaves || holder.canLeave
            enabled: !finish.busy
            text: leaves ? qsTrId("cancel") : qsTrId("back")
            onClicked: leaves ? holder.leave() : root.goTo(root.step - 1)
        },
        Button {
            visible: holder.error !== ""
            kind: Button.Main
            text: qsTrId("try again")
            onClicked: holder.initialize()
        },
        Button {
            visible: holder.ready && root.step === FirstRunPage.Language
            kind: Button.Main
            enabled: Session.settings.defaultLanguageId !== ""
            text: qsTrId("select&continue")
            onClicked: root.goTo(FirstRunPage.Name)
        },
        Button {
            visible: root.step === FirstRunPage.Name
            kind: Button.Main
            enabled: (Session.settings.posName ?? "").trim() !== ""
            text: qsTrId("next")
            onClicked: root.goTo(FirstRunPage.Administrator)
        },
        Button {
            id: finish

            visible: root.step === FirstRunPage.Administrator
            kind: Button.Main
            icon.name: "check"
            busy: (administrator.item as FirstUserStep)?.saving ?? false
            text: qsTrId("save")
            onClicked: (administrator.item as FirstUserStep).save()
        }
    ]
}
