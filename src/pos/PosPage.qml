import QtQuick
import Talvoro.Documents
import Talvoro.Session
import Talvoro.Ui

FocusScope {
    id: root

    property bool menuOffered: false
    signal menuClicked()

    Till { id: till }
    PayPanel { till: till; anchors { top: parent.top; bottom: parent.bottom; right: parent.right } width: 170 }
}
