import QtQuick
import Talvoro.Ui

/// What a page of the first run asks for.
Column {
    id: root

    property string title
    property string text

    width: parent.width
    spacing: 8
    bottomPadding: 24

    Heading { width: parent.width; wrapMode: Text.Wrap; text: root.title }
    Paragraph { visible: text !== ""; width: parent.width; text: root.text; color: Theme.soft }
}
