import QtQuick

/// A record in a list. A kind with more to show derives from it or fills its `tail`; `model` has all fields.
ListRow {
    required property int index
    required property var model

    position: index
    width: ListView.view.width
    text: model.displayText
    warning: model.warning ?? ""
    selected: model.selected === true // a row that waits to be used again has no model
    enabled: model.choosable !== false
}
