import QtQuick

/// What lies above the page. The window makes it beside its first pictures, none of which need it.
Item {
    FormsView {}
    MessagesView {}
}
