pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Ui

/// Lets the user choose a colour and answers it as a number (ARGB).
DialogFrame {
    id: root

    property real value: 0xFF000000
    property real hue: 0
    property real saturation: 0
    property real brightness: 0
    property real opaque: 1
    readonly property color colour: Qt.hsva(hue, saturation, brightness, opaque)

    function take(colour: color) {
        if (colour.hsvHue >= 0) // greys have none, and keep the one that was chosen
            root.hue = colour.hsvHue
        root.saturation = colour.hsvSaturation
        root.brightness = colour.hsvValue
        root.opaque = colour.a
    }

    title: qsTrId("Pick a color")
    acceptText: qsTrId("select")
    width: 2 * Math.round(Math.min(roomWidth, 420) / 2)
    onAccepted: root.answer(Colours.toNumber(root.colour))
    Component.onCompleted: root.take(Colours.fromNumber(root.value))

    component Strip: Rectangle {
        id: strip

        property real at
        property string name
        signal moved(at: real)

        width: parent ? parent.width : 0
        height: 24
        radius: Theme.controlRadius
        border { width: strip.activeFocus ? 2 : 1; color: strip.activeFocus ? Theme.primary : Theme.rule }
        activeFocusOnTab: true
        Accessible.role: Accessible.Slider
        Accessible.name: name
        Keys.onLeftPressed: strip.moved(Math.max(0, at - 0.02))
        Keys.onRightPressed: strip.moved(Math.min(1, at + 0.02))

        Rectangle { x: strip.at * (parent.width - width); width: 8; height: parent.height; radius: 4; color: "transparent"; border { width: 2; color: "white" } Rectangle { anchors { fill: parent; margins: 2 } radius: 2; color: "transparent"; border { width: 1; color: "black" } } }
        MouseArea {
            anchors.fill: parent
            preventStealing: true
            onPressed: mouse => strip.moved(Math.max(0, Math.min(1, mouse.x / width)))
            onPositionChanged: mouse => strip.moved(Math.max(0, Math.min(1, mouse.x / width)))
        }
    }

    Section {
        wide: true

        Column {
            width: (parent as SectionSlot).width
            spacing: 16

            Rectangle { // saturation across, brightness up
                id: area

                function pick(x: real, y: real) {
                    root.saturation = Math.max(0, Math.min(1, x / width))
                    root.brightness = 1 - Math.max(0, Math.min(1, y / height))
                }

                width: parent.width
                height: 200
                gradient: Gradient { orientation: Gradient.Horizontal; GradientStop { position: 0; color: "white" } GradientStop { position: 1; color: Qt.hsva(root.hue, 1, 1, 1) } }

                Rectangle { anchors.fill: parent; gradient: Gradient { GradientStop { position: 0; color: "transparent" } GradientStop { position: 1; color: "black" } } }
                Rectangle { x: root.saturation * area.width - 10; y: (1 - root.brightness) * area.height - 10; width: 20; height: 20; radius: 10; color: Qt.alpha(root.colour, 1); border { width: 2; color: Colours.inkOn(color) } }
                MouseArea { anchors.fill: parent; preventStealing: true; onPressed: mouse => area.pick(mouse.x, mouse.y); onPositionChanged: mouse => area.pick(mouse.x, mouse.y) }
            }
            Strip {
                name: qsTrId("hue")
                at: root.hue
                onMoved: at => root.hue = at
                gradient: Gradient {
                    orientation: Gradient.Horizontal
                    GradientStop { position: 0; color: "#FF0000" }
                    GradientStop { position: 1 / 6; color: "#FFFF00" }
                    GradientStop { position: 2 / 6; color: "#00FF00" }
                    GradientStop { position: 3 / 6; color: "#00FFFF" }
                    GradientStop { position: 4 / 6; color: "#0000FF" }
                    GradientStop { position: 5 / 6; color: "#FF00FF" }
                    GradientStop { position: 1; color: "#FF0000" }
                }
            }
            Strip {
                name: qsTrId("opacity")
                at: root.opaque
                onMoved: at => root.opaque = at
                gradient: Gradient { orientation: Gradient.Horizontal; GradientStop { position: 0; color: Theme.sheet } GradientStop { position: 1; color: Qt.alpha(root.colour, 1) } }
            }
            ChoiceBar { id: mode; width: parent.width; value: "RGB"; options: [{ text: "RGB", value: "RGB" }, { text: "HSV", value: "HSV" }, { text: "HSL", value: "HSL" }]; onChosen: value => mode.value = value }
            Row { // the letters stand in this order in every language
                id: parts

                readonly property var limits: mode.value === "RGB" ? [255, 255, 255] : [360, 100, 100]
                readonly property var numbers: {
                    const c = root.colour
                    const parts = mode.value === "RGB" ? [c.r, c.g, c.b] : mode.value === "HSV" ? [root.hue, root.saturation, root.brightness] : [root.hue, c.hslSaturation, c.hslLightness]
                    return parts.map((part, place) => Math.round(part * limits[place]))
                }

                function change(place: int, text: string) {
                    const shares = parts.numbers.map((number, other) => Math.min(1, (other === place ? Number(text) : number) / parts.limits[other]))
                    root.take(mode.value === "RGB" ? Qt.rgba(...shares, root.opaque) : mode.value === "HSV" ? Qt.hsva(...shares, root.opaque) : Qt.hsla(...shares, root.opaque))
                }

                LayoutMirroring.enabled: false
                width: parent.width
                spacing: 8

                Repeater {
                    model: 3

                    TextField {
                        required property int index
                        readonly property int number: parts.numbers[index]

                        width: (parts.width - 16) / 3
                        label: mode.value[index]
                        content: TextField.Integer
                        onNumberChanged: if (!activeFocus) text = number
                        onActiveFocusChanged: if (!activeFocus) text = number
                        onTextEdited: parts.change(index, text)
                        Component.onCompleted: text = number
                    }
                }
            }
        }
    }
}
