/// The items where a form picks some.
ItemsBrowser {
    place: "ItemsField"
    focus: true
}
