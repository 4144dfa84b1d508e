import QtQuick
import Talvoro.App
import Talvoro.Session
import Talvoro.Ui

/// The program's window.
AppWindow {
    id: root

    property bool systemIsDark: Platform.prefersDark()

    visible: true
    visibility: Window.Maximized
    title: "Talvoro POS"
    onActiveChanged: root.systemIsDark = Platform.prefersDark() // the user may just have changed it
    onClosing: event => {
        event.accepted = ClosingHolder.stage === ClosingHolder.Done
        ClosingHolder.handleWindowClose()
    }

    SessionPage { anchors.fill: parent; focus: true }
    Binding { target: Theme; property: "dark"; value: Session.preferences.themeMode === "dark" || (Session.preferences.themeMode !== "light" && root.systemIsDark) }
    Binding { target: Theme; property: "appScale"; value: Session.settings.appScale }
    Binding { target: Theme; property: "currencySign"; value: Session.settings.currencySymbol || Session.settings.currencyCode || qsTrId(Session.settings.currencyName ?? "") }
    Binding { target: Fonts; property: "file"; value: Session.settings.defaultFont }
    Binding { target: Theme; property: "fontFamily"; value: Fonts.family }

    Connections {
        target: ClosingHolder

        function onStageChanged() {
            if (ClosingHolder.stage === ClosingHolder.Done)
                root.close()
        }
    }
    Loader { active: ClosingHolder.stage > ClosingHolder.Asking && ClosingHolder.stage < ClosingHolder.Done; source: "ClosingView.qml" }
}
