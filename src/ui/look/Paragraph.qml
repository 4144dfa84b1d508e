import QtQuick

/// Sentences that may take several lines. Their height is whole: hairlines below a fraction of a pixel may vanish.
Label {
    wrapMode: Text.Wrap
    font.pixelSize: Theme.textSize
    lineHeight: Math.round(1.45 * font.pixelSize)
    lineHeightMode: Text.FixedHeight
}
