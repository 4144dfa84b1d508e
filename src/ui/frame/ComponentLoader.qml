import QtQuick

/// Makes an item from a component and keeps it as large as itself. It does what a Loader does, which in Qt 6.4 refuses
/// the components of files with `pragma ComponentBehavior: Bound`.
FocusScope {
    id: root

    property Component component
    property Item item: null

    function reload() {
        if (root.item) {
            root.item.parent = null // gives up the focus to the next item
            root.item.destroy()
        }
        root.item = root.component ? root.component.createObject(root) as Item : null
    }

    implicitWidth: item ? item.implicitWidth : 0
    implicitHeight: item ? item.implicitHeight : 0
    onComponentChanged: root.reload()

    Binding { target: root.item; property: "width"; value: root.width; when: root.item !== null }
    Binding { target: root.item; property: "height"; value: root.height; when: root.item !== null }
}
