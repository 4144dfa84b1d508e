/// One page of a form that has several, as `Tabs` shows them. In a `DialogFrame` they stand among its sections.
FormArea {
    property string title
    property string icon

    pairedFrom: 700
}
