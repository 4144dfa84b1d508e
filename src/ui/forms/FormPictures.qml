import QtQuick

/// Several pictures in a form. The save copies them to the shop's pictures.
FormField {
    id: root

    PicturesField { pictures: root.value ?? []; onEdited: pictures => root.editor.setPictures(root.path, pictures) }
}
