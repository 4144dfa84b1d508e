import QtQuick
import Talvoro.Ui

/// One of the key figures.
Sheet {
    id: root

    property string title
    property string value ///< empty while it is on its way
    property string error ///< why there is none
    property string unit
    property string icon
    property color tone

    implicitWidth: 220
    implicitHeight: 88
    Accessible.role: Accessible.StaticText
    Accessible.name: title + ": " + Translator.isolated((root.value + " " + root.unit).trim())

    Rectangle {
        id: mark

        anchors { left: parent.left; leftMargin: 14; verticalCenter: parent.verticalCenter }
        width: 44
        height: 44
        radius: 22
        color: Qt.alpha(root.tone, 0.12)

        Icon { anchors.centerIn: parent; size: 24; style: "duotone"; name: root.icon; color: root.tone }
    }
    Column {
        anchors { left: mark.right; leftMargin: 12; right: parent.right; rightMargin: 8; verticalCenter: parent.verticalCenter }
        spacing: 4

        Label { width: parent.width; text: root.title; wrapMode: Text.Wrap; color: Theme.soft; Accessible.ignored: true }
        Row {
            id: amount

            anchors.left: parent.left
            visible: root.value !== ""
            spacing: 5

            Label {
                id: figure

                width: Math.min(implicitWidth, amount.parent.width - sign.width - 5)
                height: 28
                text: root.value
                font { pixelSize: Theme.figureSize; weight: Font.Bold }
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: Theme.hintSize
                color: root.tone
                Accessible.ignored: true
            }
            Label { id: sign; text: root.unit; font.weight: Font.Bold; color: root.tone; anchors.baseline: figure.baseline; Accessible.ignored: true }
        }
        Spinner { visible: root.value === "" && root.error === ""; anchors.left: parent.left; size: 28; color: root.tone }
        ProblemText { visible: root.value === "" && root.error !== ""; anchors.left: parent.left; width: parent.width; text: root.error }
    }
}
