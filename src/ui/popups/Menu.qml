import QtQuick
import QtQuick.Templates as T

/// A list of things to do, opened by a button, `menu.openAt(button)`, or by a right click.
T.Menu {
    id: root

    /// Objects with `text`, `icon` and the function `choose`; `checked` marks the one that holds.
    property var entries: []

    readonly property Item _shield: FadingShield { popup: root }
    readonly property real widest: {
        let width = 180
        for (let i = 0; i < root.count; ++i)
            width = Math.max(width, root.itemAt(i).implicitWidth)
        return width
    }

    // A popup knows only from its opening on that it is mirrored.

    /// Opens below the button, or above where there is more room, in line with its end.
    function openAt(button: Item) {
        root.parent = button // first: the button before may be gone, and the window with it
        const above = button.mapToItem(T.Overlay.overlay, 0, 0).y / Theme.appScale
        const below = T.Overlay.overlay.height / Theme.appScale - above - button.height
        root.x = button.LayoutMirroring.enabled ? 0 : button.width - root.width
        root.y = root.implicitHeight + 8 > below && above > below ? -root.implicitHeight - 4 : button.height + 4
        root.open()
    }

    /// Opens at the pointer, to the side where reading goes.
    function openAtPointer(item: Item, place: point) { root.popup(item, place.x - (item.LayoutMirroring.enabled ? root.implicitWidth : 0), place.y) }

    scale: Theme.appScale
    transformOrigin: T.Popup.TopLeft
    implicitWidth: widest + leftPadding + rightPadding
    implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding
    padding: 4
    margins: 4
    font { family: Theme.fontFamily; pixelSize: Theme.controlSize }

    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.quick } }
    exit: Transition { NumberAnimation { property: "opacity"; from: 1; to: 0; duration: Theme.quick } }
    background: Item {
        Shadow {}
        Sheet { anchors.fill: parent; border { width: Theme.dark ? 1 : 0; color: Theme.rule } }
    }
    contentItem: ListView {
        implicitHeight: contentHeight
        model: root.contentModel
        interactive: contentHeight > height
        clip: true
        currentIndex: root.currentIndex
        T.ScrollBar.vertical: ScrollBar {}
    }

    Instantiator {
        model: root.entries
        delegate: MenuItem {
            required property var modelData

            text: modelData.text
            icon.name: modelData.icon
            checked: modelData.checked === true
            onTriggered: {
                const choose = modelData.choose // the entry may go with what it changes
                root.close()
                choose()
            }
        }
        onObjectAdded: (index, object) => root.insertItem(index, object as Item)
        onObjectRemoved: (index, object) => root.removeItem(object as Item)
    }
}
