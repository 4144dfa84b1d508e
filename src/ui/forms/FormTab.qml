/// One page of a form that has several, as `Tabs` shows them.
FormArea {
    property string title
    property string icon

    anchors.fill: parent
    pairedFrom: 700
}
