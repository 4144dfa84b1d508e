import QtQuick
import Talvoro.Ui

/// What something comes to. Rows under each other stand in line.
Item {
    id: root

    property string name
    property real value
    property int places: 1 ///< digits before the point that all have room for
    property color tone: Theme.ink ///< of the amount, where there is one
    property int size: Theme.controlSize
    property bool strong: false
    property bool minor: false ///< belongs to the row above

    implicitHeight: Math.max(size + 12, 24, label.implicitHeight + 8)
    Accessible.role: Accessible.StaticText
    Accessible.name: name + ": " + Translator.isolated(figure.text)

    Label {
        id: label

        anchors { left: parent.left; leftMargin: root.minor ? 16 : 0; right: figure.left; rightMargin: 8; verticalCenter: parent.verticalCenter }
        text: root.name
        wrapMode: Text.Wrap
        font { pixelSize: root.size; weight: root.strong ? Font.Bold : Font.Normal }
        color: root.minor ? Theme.soft : Theme.ink
        Accessible.ignored: true
    }
    Figure {
        id: figure

        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        places: root.places
        value: root.value
        decimals: 3
        font { family: Theme.fontFamily; pixelSize: root.size; weight: root.strong ? Font.Bold : Font.Normal }
        color: root.minor || root.value === 0 ? Theme.soft : root.tone
        Accessible.ignored: true
    }
}
