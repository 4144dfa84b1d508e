import QtQuick

/// Sentences that may take several lines.
Label {
    wrapMode: Text.Wrap
    font.pixelSize: Theme.textSize
    lineHeight: 1.3
}
