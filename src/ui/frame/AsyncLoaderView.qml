pragma ComponentBehavior: Bound

import QtQuick

/// Shows its content once what the content needs is there; until then that it is under way, or why it failed.
///
/// For a list: `pending: !list.loaded` and `error: list.error`, so that loading again doesn't hide what is shown.
ComponentLoader {
    id: root

    property bool pending: false
    property string error
    property bool retryOffered: false ///< after an error; then `retried` has to try again
    default property Component content
    property Component waitingView: Item {
        Spinner {
            anchors.centerIn: parent
            size: 32
            color: Theme.primary

            SequentialAnimation on opacity { // most waiting is over before it is noticed
                PropertyAction { value: 0 }
                PauseAnimation { duration: Theme.calm }
                NumberAnimation { to: 1; duration: Theme.calm }
            }
        }
    }
    property Component errorView: Item {
        Column {
            anchors.centerIn: parent
            width: Math.min(parent.width - 32, 480)
            spacing: 12

            Icon { anchors.horizontalCenter: parent.horizontalCenter; size: 40; style: "duotone"; name: "warning"; color: Theme.bad }
            Paragraph { width: parent.width; horizontalAlignment: Text.AlignHCenter; text: root.error }
            Button {
                visible: root.retryOffered
                anchors.horizontalCenter: parent.horizontalCenter
                focus: true
                icon.name: "arrows-clockwise"
                text: qsTrId("retry")
                onClicked: root.retried()
            }
        }
    }

    signal retried()

    component: error !== "" ? errorView : pending ? waitingView : content
}
