import QtQuick

/// Text that begins at the start side: right in Arabic, left in English.
Text {
    color: Theme.ink
    font.family: Theme.fontFamily
    font.pixelSize: Theme.controlSize
    horizontalAlignment: Text.AlignLeft
    verticalAlignment: Text.AlignVCenter
    elide: Text.ElideRight
    textFormat: Text.PlainText
    renderType: Theme.textRendering
    Accessible.role: Accessible.StaticText
    Accessible.name: text
    Accessible.ignored: text === ""
}
