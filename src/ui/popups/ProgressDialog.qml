import QtQuick
import QtQuick.Templates as T
import Talvoro.Ui

/// Says what is under way while nothing else may be done. Only whoever shows it can close it.
Dialog {
    id: root

    property string text
    property int percent: -1 ///< -1 while nobody knows

    width: Math.min(440, windowWidth - 32)
    closePolicy: T.Popup.NoAutoClose
    visible: true

    contentItem: Column {
        spacing: 16
        topPadding: 28
        bottomPadding: 28

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 12

            Spinner { id: spinner; size: 24; color: Theme.primary; anchors.verticalCenter: parent.verticalCenter }
            Label {
                width: Math.min(implicitWidth, root.width - 48 - spinner.width - parent.spacing)
                wrapMode: Text.Wrap
                text: root.text
                font { pixelSize: Theme.titleSize; weight: Font.Bold }
            }
        }
        ProgressBar { anchors { left: parent.left; right: parent.right; margins: 24 } visible: root.percent >= 0; percent: root.percent }
    }
}
