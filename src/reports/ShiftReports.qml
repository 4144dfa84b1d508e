pragma ComponentBehavior: Bound

import QtQuick
import Talvoro.Reports
import Talvoro.Ui

/// The reports over one shift, of all users or of one.
DialogFrame {
    id: root

    required property string shiftEnd ///< as the record of the shift has it; for the open one, now
    property string userId ///< empty for all

    function show(kind: string) {
        root.close()
        Reports.show(kind, { shiftEnd: root.shiftEnd, users: root.userId === "" ? [] : [root.userId] })
    }

    title: qsTrId("Shifts Reports")
    iconName: "chart-bar"
    acceptOffered: false
    cancelText: qsTrId("close")

    Section {
        wide: true

        Grid {
            id: grid

            width: parent?.width ?? 0
            columns: width > 400 ? 2 : 1
            spacing: 12

            Repeater {
                model: Reports.shiftKinds()
                delegate: Button {
                    required property var modelData

                    width: Math.floor((grid.width + grid.spacing) / grid.columns - grid.spacing)
                    implicitHeight: Theme.rowHeight
                    text: modelData.name
                    onClicked: root.show(modelData.kind)
                }
            }
        }
    }
}
