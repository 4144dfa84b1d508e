import QtQuick
import QtTest
import Talvoro.Ui

/// Tests of pages in the program's window. They find things as a user does: by the name that a screen reader would speak.
TestCase {
    id: root

    readonly property alias window: window
    property bool activated: false
    default property alias content: window.page

    /// These two replace those of the base, whose five seconds are too short on a busy machine.
    function tryVerify(condition: var, message: var) {
        if (!root.comes(condition))
            qtest_fail(message ?? "it never came", 1)
    }
    function tryCompare(object: var, property: string, expected: var) {
        if (!root.comes(() => qtest_compareInternal(object[property], expected)))
            qtest_fail(property + " stays " + object[property] + " instead of " + expected, 1)
    }
    function comes(condition: var): bool {
        const end = Date.now() + 60000
        while (!condition()) {
            if (Date.now() > end)
                return false
            wait(10)
        }
        return true
    }

    /// The shown item with a name, popups included; waits until there is one.
    function named(name: string): var {
        if (!root.comes(() => root.isShown(name)))
            qtest_fail("no item is named " + name, 1)
        return root.search(window.contentItem.parent, name)
    }
    function isShown(name: string): bool { return root.search(window.contentItem.parent, name) !== null }
    function search(item: Item, name: string): Item {
        if (!item.visible || item.opacity === 0)
            return null
        for (let i = item.children.length; i-- > 0;) { // what lies on top comes last
            const found = root.search(item.children[i], name)
            if (found)
                return found
        }
        return item.Accessible.name === name && !item.Accessible.ignored ? item : null
    }
    /// The texts in an item that have lost their end for want of room.
    function cutTexts(item: Item): list<string> {
        if (!item.visible)
            return []
        const cut = (item as Text)?.truncated ? [(item as Text).text] : []
        for (let i = 0; i < item.children.length; ++i)
            cut.push(...root.cutTexts(item.children[i]))
        return cut
    }
    function isShielded(layer: Item): bool {
        for (let i = 0; i < layer.children.length; ++i)
            if (layer.children[i] instanceof FadingShield && layer.children[i].visible)
                return true
        return false
    }
    /// A closing dialog still takes the clicks, and does nothing with them.
    function isFading(): bool {
        const layers = window.contentItem.parent.children
        for (let i = 0; i < layers.length; ++i) {
            const above = layers[i] === window.contentItem ? [] : layers[i].children
            for (let k = 0; k < above.length; ++k)
                if (above[k].visible && above[k].opacity > 0 && (above[k].opacity < 1 || root.isShielded(above[k])))
                    return true
        }
        return false
    }
    /// Where it stays: what was just made has no size yet.
    function settled(item: Item): Item {
        for (let place = item; place; place = place.parent) {
            if (isPolishScheduled(place))
                waitForItemPolished(place, 60000)
        }
        return item
    }
    /// The shown item with a name, once a click reaches it.
    function reachable(name: string): var {
        root.comes(() => root.isShown(name) && !root.isFading())
        return root.settled(root.named(name))
    }
    function press(name: string) {
        mouseClick(root.reachable(name))
        wait(0) // removes what the click closed
    }
    function doubleClick(name: string) { mouseDoubleClickSequence(root.reachable(name)) }
    function closeMessages() {
        while (Messages.rowCount() > 0)
            Messages.close(Messages.data(Messages.index(0, 0), Qt.UserRole))
    }
    /// Types into the field with the focus, in any language.
    function write(text: string) {
        const field = window.activeFocusItem as TextField
        field.remove(field.selectionStart, field.selectionEnd)
        field.insert(field.cursorPosition, text)
        field.textEdited()
    }

    Component.onCompleted: {
        root.closeMessages() // of the tests before
        Theme.quick = Theme.calm = 1 // nobody watches
    }
    when: activated && window.complete

    Timer { // the test's own, empty window may take the focus once more when it is shown
        interval: 50
        repeat: true
        running: root.windowShown && !root.activated
        onTriggered: {
            if (window.activeFocusItem)
                root.activated = true
            else
                window.requestActivate()
        }
    }
    AppWindow {
        id: window

        width: 1000
        height: 700
        visible: true
    }
}
