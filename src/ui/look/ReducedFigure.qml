import QtQuick

/// What something comes to, on its decimal point. With a discount the full amount stands above it, small and struck through.
Column {
    id: root

    property real value
    property real full: value
    property alias places: now.places
    property alias decimals: now.decimals
    property alias font: now.font
    property alias color: now.color
    property color fullColor: Theme.bad

    readonly property bool reduced: full > value

    LayoutMirroring.enabled: false // the points lie under each other in every language
    LayoutMirroring.childrenInherit: true

    Figure {
        visible: root.reduced
        anchors { right: parent.right; rightMargin: now.pointRoom - pointRoom }
        value: root.full
        places: 1
        decimals: root.decimals
        struck: true
        font { family: root.font.family; pixelSize: Theme.hintSize }
        color: root.fullColor
    }
    Figure { id: now; anchors.right: parent.right; value: root.value; decimals: 3 }
}
