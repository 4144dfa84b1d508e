import QtQuick
import Talvoro.Scales
import Talvoro.Ui

/// Shows what comes from a smart scale, saved or not.
DialogFrame {
    id: root

    required property var tested  ///< its record
    required property string kind ///< in words

    readonly property string place: String(tested.type === "serial" ? tested.port : tested.type === "server" ? tested.scaleId : tested.address)

    title: qsTrId("Test Connection") + " - " + Translator.isolated(kind + " (" + Translator.isolated(place) + ")")
    acceptOffered: false
    cancelText: qsTrId("close")
    Component.onCompleted: if (TillScale.isSameScale(TillScale.scale, root.tested)) TillScale.tryOut(root.tested)
    Component.onDestruction: TillScale.tryOut({})

    Section { wide: true; ScaleView { width: parent.width; scale: root.tested } }
}
