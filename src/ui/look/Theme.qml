pragma Singleton

import QtQuick

/// Every colour, size and time of the interface.
QtObject {
    /// Set by the application from the signed-in user's choice.
    property bool dark: false
    /// How much larger than normal everything is drawn, from the settings. Only the window and the popups apply it.
    property real appScale: 1
    /// The system's own scaling of the window's screen. Set by the window.
    property real screenScale: 1
    /// Pixels of the screen for each of ours. A picture that has fewer of them than it takes is soft.
    readonly property real pixelScale: appScale * screenScale
    /// How much of the window the menu beside the page takes. Set by the shell, for what floats above the page.
    property real besidePage: 0
    /// Whether a dialog or a menu has the keys. Set by the window.
    property bool pageCovered: false
    /// The `MessageRoom`s in view. Messages stand in the last one; two are there while one page slides over another.
    property var messageRooms: []
    readonly property Item messageRoom: messageRooms[messageRooms.length - 1] ?? null
    property real questionHeight: 0 ///< of one that stands there, too, above the messages

    // surfaces
    readonly property color ground: dark ? "#121212" : "#EAEEED"
    readonly property color sheet: dark ? "#1D1E20" : "#FFFFFF"
    readonly property color sunk: dark ? "#27292C" : "#F3F5F4"
    readonly property color tint: dark ? "#1F2F3E" : "#E0E9F5"
    readonly property color clear: Qt.alpha(tint, 0) ///< for what fades: "transparent" is a black, and fades through grey
    readonly property color spine: dark ? "#15212D" : "#14283C"
    readonly property color veil: dark ? "#99000000" : "#73000000" ///< over the window below a dialog
    readonly property color rule: dark ? "#35383B" : "#D2D9D7"
    readonly property color edge: dark ? "#868E96" : "#17212B"
    // text
    readonly property color ink: dark ? "#E9ECEF" : "#17212B"
    readonly property color soft: dark ? "#A3ABB3" : "#566370"
    readonly property color spineInk: "#F2F6FA"
    readonly property color spineSoft: "#A9BACB"
    // meaning
    readonly property color primary: dark ? "#64B5F6" : "#1F5AA6"
    readonly property color primaryInk: dark ? "#121212" : "#FFFFFF"
    readonly property color good: dark ? "#4CAF50" : "#23723A"
    readonly property color bad: dark ? "#E57373" : "#C22F2F"
    readonly property color warn: dark ? "#FF7A50" : "#B0400F"
    readonly property color accent: dark ? "#BB86FC" : "#6B4BB8"
    readonly property color pay: "#1F7A45"
    readonly property color soon: "#FF9800"
    readonly property color messageError: "#FF5252"
    readonly property color messageInfo: "#448AFF"
    readonly property color messageSuccess: "#4CAF50"

    /// What stands behind amounts of money. Set by the application to the shop's currency.
    property string currencySign: ""
    /// Set by the application to the shop's choice.
    property string fontFamily: "Almarai"
    readonly property int hintSize: 12
    readonly property int controlSize: 14
    readonly property int textSize: 16
    readonly property int titleSize: 20
    readonly property int figureSize: 24
    readonly property int totalSize: 84
    /// The system's rendering is the sharpest at normal size and the coarsest at any other.
    readonly property int textRendering: appScale === 1 ? Text.NativeRendering : Text.QtRendering

    readonly property int controlRadius: 4
    readonly property int cardRadius: 8
    readonly property int messageRadius: 12
    readonly property int messageStep: 56 ///< from one message to the next; as high as the head of a page

    readonly property int controlHeight: 40
    readonly property int rowHeight: 48
    readonly property int toolbarHeight: 56
    readonly property int menuWidth: 288
    readonly property int desktopWidth: 1000 ///< of the window, from which on there is room for a menu beside the page
    readonly property int roomyWidth: 1300 ///< from which on nothing has to be smaller or give way

    property int quick: 100 ///< ms: hover, dialog
    property int calm: 200  ///< ms: selection, theme

    function messageWidth(windowWidth: real): real { return Math.min(windowWidth >= roomyWidth ? 420 : 350, windowWidth - 32) }
    function selectedForegroundColor(selected: bool): color { return selected ? primaryInk : ink }
}
