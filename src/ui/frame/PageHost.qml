pragma ComponentBehavior: Bound

import QtQuick

/// Shows one page at a time. A page is made when it is first shown, and stays as the user has left it until the host ends.
FocusScope {
    id: root

    property string source ///< its address
    readonly property Item page: {
        for (let i = 0; i < loaders.count; ++i) {
            const loader = loaders.itemAt(i) as Loader
            if (loader?.visible)
                return loader.item as Item
        }
        return null
    }

    function make() {
        for (let i = 0; i < pages.count; ++i) {
            if (pages.get(i).page === root.source)
                return
        }
        if (root.source !== "")
            pages.append({ page: root.source })
    }

    onSourceChanged: root.make()
    onPageChanged: if (root.page) root.forceActiveFocus(Qt.TabFocusReason) // whoever has opened it goes on there, and sees where
    Component.onCompleted: root.make()

    ListModel { id: pages }
    Repeater {
        id: loaders

        model: pages
        delegate: Loader {
            required property string page

            anchors.fill: parent
            source: page
            visible: page === root.source
            focus: visible
        }
    }
}
