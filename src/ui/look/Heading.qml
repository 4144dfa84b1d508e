import QtQuick

/// What a page, a dialog or a part of one is called.
Label {
    font { pixelSize: Theme.titleSize; weight: Font.Bold }
    Accessible.role: Accessible.Heading
}
